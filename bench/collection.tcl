proc main rounds {
    for {set i 0} {$i < $rounds} {incr i} {
        set word word[expr {$i % 4000}]
        incr counts($word)
    }
    puts "[array size counts] [expr {$rounds ? $counts(word7) : {}}]"
}
main [lindex $argv 0]
