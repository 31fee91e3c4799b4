-- The sign with the hit points of a building that can be attacked. The house on the sign has the colour of the building's owner.
local Class = require 'Utils.Class'
local Side = require('GameData.Kinds').Side

local RESOURCE = 'BuildingHp'
local ROTATION = Vector3.New(50, -90, 0)
local SCALE = Vector3.New(1, 1, 1)
-- Height of the sign above the ground.
local HEIGHT = 5

local COLOURS = {
    [Side.own] = Color.New(0.886, 0.663, 0.231),
    [Side.enemy] = Color.New(0.761, 0.271, 0.176),
    [Side.ally] = Color.New(0.298, 0.553, 0.690),
    [Side.nobody] = Color.New(0.725, 0.702, 0.627),
}

local BuildingSign = Class()

BuildingSign.COLOURS = COLOURS

-- All signs, by owner and number of the building.
local signs = {}

local function key(owner, id) return owner .. '/' .. id end

-- Adds the sign of a building at x and z. The fighter is the object that the client uses for the building in battles.
function BuildingSign.Add(fighter, owner, id, side, x, z)
    BuildingSign.Remove(owner, id)
    local root = MapMgr.Instance.UI3DTroopHeadBarRoot:GetTransform()
    local object = ResourcesUtil.SpawnFromResId(RESOURCE, root, Vector3.New(x, HEIGHT, z), ROTATION, SCALE)
    local sign = LuaAssistantCommonUtil.GetLuaBehaviourTable(object)
    sign.View.House.color = COLOURS[side]

    local signManager = HeadBarUpdateManager.Instance
    -- Buildings do not move, so the depth of the sign is set only once ("false").
    signManager:AddUpdate(sign.View.Depth, false)
    signManager:KeepClear(sign.View.Back)
    local scaling = signManager:AddZoomScaleData(RESOURCE, sign.transform)
    signs[key(owner, id)] = { object = object, scaling = scaling }
    fighter:InitHeadBar(object, sign.View.Hp)
end

function BuildingSign.Remove(owner, id)
    local sign = signs[key(owner, id)]
    if not sign then return end
    signs[key(owner, id)] = nil
    HeadBarUpdateManager.Instance:RemoveZoomScaleData(RESOURCE, sign.scaling)
    -- Hide the object instead of moving it out of view (false), and remove it from its parent (true).
    ResourcesUtil.DespawnGameObj(sign.object, false, true)
end

return BuildingSign
