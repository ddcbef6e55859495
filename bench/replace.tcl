proc main rounds {
    set text [string repeat {a line of words } $rounds]
    set new {}
    foreach letter [split $text {}] {
        if {$letter eq { }} {
            append new _
        } else {
            append new $letter
        }
    }
    puts [string length $new][string index $new 1]
}
main [lindex $argv 0]
