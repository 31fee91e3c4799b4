-- The world map that the client shows. The client hands it over when the map's scene is ready.
local World = {}

local shown

function World.Set(world) shown = world end

-- Returns nil while no map is shown.
function World.Shown() return not IsNil(shown) and shown or nil end

-- Returns the middle of a node on the ground.
function World.PlaceOf(node)
    local place = shown:GetPosition(node)
    return place.x, place.y
end

-- Returns the index of the node at a place.
function World.NodeAt(x, z)
    local node = shown:GetNodeCoord(x, z)
    return shown:GetNodeIndex(node.x, node.y)
end

return World
