-- The names over the villages that the player knows.
local TEMPLATE = 'assets/trelm/maps/name.prefab'

-- So high above the ground and so far behind its middle a village wears its name.
local HEIGHT, BEHIND = 6, 10

local Names = {}

local root
local plates = {}

-- The scene of a map has brought a root for signs.
function Names.Begin(signs) root, plates = signs, {} end

-- They go, until the server has told what is known now.
function Names.Clear()
    for _, plate in pairs(plates) do ResourcesUtil.DespawnGameObj(plate.gameObject, false, true) end
    plates = {}
end

-- Shows the name, or what has changed of it.
function Names.Show(village, x, z)
    if not plates[village.id] then
        local plate = ResourcesUtil.SpawnGameObj(TEMPLATE, root:GetTransform())
        LuaAssistantCommonUtil.TrySetGameObjectPosByXyz(plate, x - BEHIND, HEIGHT, z)
        plates[village.id] = LuaAssistantCommonUtil.GetLuaBehaviourTable(plate)
    end
    plates[village.id]:Show(village)
end

-- The id of the village whose name was touched.
function Names.At(touch)
    for id, plate in pairs(plates) do
        if HeadBarUpdateManager.Instance:IsMeant(plate.View.Back, touch) then return id end
    end
end

function Names.Has(village) return plates[village.id] ~= nil end

return Names
