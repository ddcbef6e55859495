proc main rounds {
    set text [string repeat {the cat and the dog saw the bird and the fish sing. } $rounds]
    set word {}
    foreach letter [split $text {}] {
        if {$letter eq { }} {
            incr counts($word)
            set word {}
        } else {
            append word $letter
        }
    }
    puts "[array size counts] [expr {$rounds ? $counts(the) : {}}]"
}
main [lindex $argv 0]
