-- Buildings on the map that can be attacked. Armies hit a building like another army that has a single figure with the number 0.
local BuildingSign = require 'Logic.BuildingSign'
local Armies = require 'GameData.Armies'
local Kinds = require 'GameData.Buildings'
local ServerTime = require 'Logic.ServerTime'
local Side = require('GameData.Kinds').Side
local World = require 'Logic.World'

local EMBLEM = 'assets/trelm/hotfixresources/textures/emblem.png'
local BUILDING_UNIT, FIGURE, NO_TURN, USUAL_SIZE = 1, 0, Vector3.New(), Vector3.New(1, 1, 1)

local Buildings = {}

-- All buildings, by owner and number.
local buildings = {}

local function find(owner, id) return buildings[owner] and buildings[owner][id] end

-- Puts a building on the map. Its fields are:
--   owner, id      id of the owner, and number of the building
--   side, guild    as for an army
--   kind           a row of GameData/Buildings
--   x, z or node   where it stands
--   hp, most       hit points that it has left, and those of an unhurt building; a building with 0 is a ruin from the start
--   army           a row of GameData/Armies, whose weapons defend the building
function Buildings.Appear(building)
    local owner, id, kind = building.owner, building.id, Kinds[building.kind]
    if building.node then building.x, building.z = World.PlaceOf(building.node) end
    building.place = Vector3.New(building.x, 0, building.z)
    local unit = DataCacheUtil.CreateBaseUnit(BUILDING_UNIT)
    unit:SetOwnerIdAndUniqueId(owner, id)
    unit:CreateTickGroup()
    MapUnitUtil.AddUnitFromLua(owner, id, unit)
    unit:SetObjPos(building.place)
    unit:CreateCombatBuilding(building.kind, building.army)
    unit:SetGuild(building.guild or owner)
    local fighter = unit._bindedCombatBuilding
    fighter:SpawnObj(kind.model)
    fighter:SetPosition(building.place)
    if kind.hasFlag then fighter.buildingRenderCtrl:SetVillageFlag(ResourcesUtil.LoadTexture(EMBLEM), BuildingSign.COLOURS[building.side or Side.nobody]) end
    BuildingSign.Add(fighter, owner, id, building.side or Side.nobody, building.x, building.z)
    unit:UpdateCombatBuilding(building.hp, ServerTime.Now(), building.most, false)
    unit:OnCreated()
    building.unit, building.fighter = unit, fighter
    buildings[owner] = buildings[owner] or {}
    buildings[owner][id] = building
    if building.hp == 0 then fighter:ChangeStateToDead(0) end
end

-- Removes a building from the map, and also its ruin.
function Buildings.Leave(owner, id)
    local building = find(owner, id)
    if not building then return end
    buildings[owner][id] = nil
    if building.ruin then ResourcesUtil.DespawnGameObj(building.ruin, false, true) end
    MapUnitUtil.RemoveUnitFromLua(owner, id)
end

function Buildings.Clear()
    for owner, owned in pairs(buildings) do
        for id in pairs(owned) do Buildings.Leave(owner, id) end
    end
end

-- Lets an attacked building fire back, or ends its fight.
function Buildings.SetFighting(owner, id, isFighting)
    local building = find(owner, id)
    if not building then return end
    building.unit:SetIsBattle(isFighting)
    if not building.fighter.IsAlive then return end
    if isFighting then building.fighter:ChangeStateToAttack() else building.fighter:ChangeStateToIdle() end
end

-- Reports that a building has hit a figure of an army. It fires with the weapon of the army that defends it.
function Buildings.Hit(owner, id, targetOwner, targetId, target, left)
    local building = find(owner, id)
    if building then building.unit:AddBattleDamage(FIGURE, Armies[building.army].weapon, targetOwner, targetId, target, left, 0, left == 0, false, nil) end
end

-- Marks a building as chosen by the player, or removes the mark.
function Buildings.Choose(owner, id, isChosen)
    local building = find(owner, id)
    if not building then return end
    building.fighter.buildingRenderCtrl:SetHighlight(isChosen)
    building.fighter.buildingRenderCtrl:SetArrowActive(isChosen)
end

-- Called once per frame.
function Buildings.Step()
    for _, owned in pairs(buildings) do
        for _, building in pairs(owned) do
            building.unit:Update()
            -- The client removes a building that has fallen. Put its ruin there instead.
            if not building.hasFallen and not building.fighter.IsAlive then
                building.hasFallen = true
                local kind = Kinds[building.kind]
                building.ruin = ResourcesUtil.SpawnFromResId(building.hp == 0 and kind.ruin or kind.falling, nil, building.place, NO_TURN, USUAL_SIZE)
            end
        end
    end
end

return Buildings
