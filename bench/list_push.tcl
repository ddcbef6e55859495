proc main rounds {
    set names {}
    for {set i 1} {$i <= $rounds} {incr i} {
        lappend names name
    }
    puts [llength $names]
}
main [lindex $argv 0]
