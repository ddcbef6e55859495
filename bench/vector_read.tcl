proc main rounds {
    set numbers {}
    for {set i 1} {$i <= 100} {incr i} {
        lappend numbers $i
    }
    set s 0
    for {set i 0} {$i < $rounds} {incr i} {
        set s [expr {$s + [lindex $numbers [expr {$i % 100}]]}]
    }
    puts $s
}
main [lindex $argv 0]
