text = ""
For i = 1 To 20000
  text = text & "piece " & i
Next
WScript.Echo Len(text)
