proc main rounds {
    set s 0
    for {set i 1} {$i <= $rounds} {incr i} {
        set s [expr {$s + $i % 7}]
    }
    puts $s
}
main [lindex $argv 0]
