proc last list {
    return [lindex $list end]
}
proc main rounds {
    set names {}
    for {set i 1} {$i <= 10000} {incr i} {
        lappend names name
    }
    set s 0
    for {set i 1} {$i <= $rounds} {incr i} {
        set s [expr {$s + ([last $names] eq {name})}]
    }
    puts $s
}
main [lindex $argv 0]
