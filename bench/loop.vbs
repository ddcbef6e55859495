sum = 0
For i = 1 To 1000000
  sum = sum + i Mod 7
Next
WScript.Echo sum
