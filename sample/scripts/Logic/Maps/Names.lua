-- The names over the villages that the player knows.
local TEMPLATE = 'assets/trelm/maps/name.prefab'

-- Height of a name above the ground, and its distance from the middle of the village.
local HEIGHT = 6
local BEHIND = 10

local Names = {}

local root
-- Each village's name is an object on the map. These are the scripts of these objects, by the ids of the villages.
local plates = {}

-- Called by the scene of a map, which brings a root for the names.
function Names.Begin(namesRoot)
    root = namesRoot
    plates = {}
end

-- Removes all names. They return when the server has told which land the player knows.
function Names.Clear()
    -- Hide the objects instead of moving them out of view (false), and remove them from their parent (true).
    for _, plate in pairs(plates) do ResourcesUtil.DespawnGameObj(plate.gameObject, false, true) end
    plates = {}
end

-- Shows the name of a village, or updates it.
function Names.Show(village, x, z)
    if not plates[village.id] then
        local plate = ResourcesUtil.SpawnGameObj(TEMPLATE, root:GetTransform())
        LuaAssistantCommonUtil.TrySetGameObjectPosByXyz(plate, x - BEHIND, HEIGHT, z)
        plates[village.id] = LuaAssistantCommonUtil.GetLuaBehaviourTable(plate)
    end
    plates[village.id]:Show(village)
end

-- Returns the id of the village whose name the player has touched.
function Names.At(touch)
    for id, plate in pairs(plates) do
        if HeadBarUpdateManager.Instance:IsMeant(plate.View.Back, touch) then return id end
    end
end

function Names.Has(village) return plates[village.id] ~= nil end

return Names
