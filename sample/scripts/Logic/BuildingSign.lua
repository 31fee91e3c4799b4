-- The sign with the hit points of a building that can be attacked. The client shows it when it matters. The house on the sign has the
-- colour of the building's owner.
local Class = require 'Utils.Class'
local Side = require('GameData.Kinds').Side

local RESOURCE = 'BuildingHp'
local TURN, SIZE, ABOVE = Vector3.New(50, -90, 0), Vector3.New(1, 1, 1), 5

local COLOURS = {
    [Side.own] = Color.New(0.886, 0.663, 0.231), [Side.enemy] = Color.New(0.761, 0.271, 0.176),
    [Side.ally] = Color.New(0.298, 0.553, 0.690), [Side.nobody] = Color.New(0.725, 0.702, 0.627),
}

local BuildingSign = Class()

BuildingSign.COLOURS = COLOURS

-- All signs, by owner and number of the building.
local signs = {}

local function key(owner, id) return owner .. '/' .. id end

-- Adds the sign of a building at x and z. The fighter is the object that the client uses for the building in battles.
function BuildingSign.Add(fighter, owner, id, side, x, z)
    BuildingSign.Remove(owner, id)
    local object = ResourcesUtil.SpawnFromResId(RESOURCE, MapMgr.Instance.UI3DTroopHeadBarRoot:GetTransform(), Vector3.New(x, ABOVE, z), TURN, SIZE)
    local sign, signsInView = LuaAssistantCommonUtil.GetLuaBehaviourTable(object), HeadBarUpdateManager.Instance
    sign.View.House.color = COLOURS[side]
    signsInView:AddUpdate(sign.View.Depth, false)
    signsInView:KeepClear(sign.View.Back)
    signs[key(owner, id)] = { object = object, scaled = signsInView:AddZoomScaleData(RESOURCE, sign.transform) }
    fighter:InitHeadBar(object, sign.View.Hp)
end

function BuildingSign.Remove(owner, id)
    local sign = signs[key(owner, id)]
    if not sign then return end
    signs[key(owner, id)] = nil
    HeadBarUpdateManager.Instance:RemoveZoomScaleData(RESOURCE, sign.scaled)
    ResourcesUtil.DespawnGameObj(sign.object, false, true)
end

return BuildingSign
