-- The world map as the client shows it: the client hands it over once its scene is up.
local World = {}

local shown

function World.Set(world) shown = world end

-- Nil while no map is shown.
function World.Shown() return not IsNil(shown) and shown or nil end

-- The middle of a node on the ground.
function World.PlaceOf(node)
    local place = shown:GetPosition(node)
    return place.x, place.y
end

-- The number of the node under a place.
function World.NodeAt(x, z)
    local node = shown:GetNodeCoord(x, z)
    return shown:GetNodeIndex(node.x, node.y)
end

return World
