// Joins the editor and the engine, which know each other only by the records that are filled here.
#pragma once

void ConnectEditor();
