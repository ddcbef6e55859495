proc main rounds {
    set text {}
    for {set i 1} {$i <= $rounds} {incr i} {
        append text {word }
    }
    puts [string length $text]
}
main [lindex $argv 0]
