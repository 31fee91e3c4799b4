-- Which of the maps the player looks at. The client asks for them by these numbers.
local Views = { ISLAND = 1, WORLD = 3 }

Views.current = Views.ISLAND

function Views.IsIn(view) return view == Views.current end

return Views
