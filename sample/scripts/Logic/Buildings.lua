-- Buildings on the map that can be attacked. Armies hit a building like another army that has a single figure with the number 0.
local BuildingSign = require 'Logic.BuildingSign'
local ArmyKinds = require 'GameData.Armies'
local BuildingKinds = require 'GameData.Buildings'
local ServerTime = require 'Logic.ServerTime'
local Side = require('GameData.Kinds').Side
local World = require 'Logic.World'

local EMBLEM = 'assets/trelm/hotfixresources/textures/emblem.png'
-- The client's number for a unit that is a building.
local BUILDING_UNIT = 1
-- A building has a single figure with this number.
local FIGURE = 0
local NO_ROTATION = Vector3.New()
local USUAL_SCALE = Vector3.New(1, 1, 1)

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
    local owner, id = building.owner, building.id
    local kind = BuildingKinds[building.kind]
    local side = building.side or Side.nobody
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
    if kind.hasFlag then
        fighter.buildingRenderCtrl:SetVillageFlag(ResourcesUtil.LoadTexture(EMBLEM), BuildingSign.COLOURS[side])
    end
    BuildingSign.Add(fighter, owner, id, side, building.x, building.z)
    -- The building is not fighting yet ("false").
    unit:UpdateCombatBuilding(building.hp, ServerTime.Now(), building.most, false)
    unit:OnCreated()

    building.unit = unit
    building.fighter = fighter
    buildings[owner] = buildings[owner] or {}
    buildings[owner][id] = building
    if building.hp == 0 then fighter:ChangeStateToDead(0) end
end

-- Removes a building from the map, and also its ruin.
function Buildings.Leave(owner, id)
    local building = find(owner, id)
    if not building then return end
    buildings[owner][id] = nil
    -- Hide the ruin instead of moving it out of view (false), and remove it from its parent (true).
    if building.ruin then ResourcesUtil.DespawnGameObj(building.ruin, false, true) end
    MapUnitUtil.RemoveUnitFromLua(owner, id)
end

function Buildings.Clear()
    for owner, ownedBuildings in pairs(buildings) do
        for id in pairs(ownedBuildings) do Buildings.Leave(owner, id) end
    end
end

-- Lets an attacked building fire back, or ends its fight.
function Buildings.SetFighting(owner, id, isFighting)
    local building = find(owner, id)
    if not building then return end
    building.unit:SetIsBattle(isFighting)
    if not building.fighter.IsAlive then return end
    if isFighting then
        building.fighter:ChangeStateToAttack()
    else
        building.fighter:ChangeStateToIdle()
    end
end

-- Reports that a building has hit a figure of an army. It fires with the weapon of the army that defends it.
function Buildings.Hit(owner, id, targetOwner, targetId, targetFigure, hpLeft)
    local building = find(owner, id)
    if not building then return end
    local weapon = ArmyKinds[building.army].weapon
    local isKill = hpLeft == 0
    local splash, isPierced, splashDeaths = 0, false, nil
    building.unit:AddBattleDamage(
        FIGURE, weapon, targetOwner, targetId, targetFigure, hpLeft, splash, isKill, isPierced, splashDeaths)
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
    for _, ownedBuildings in pairs(buildings) do
        for _, building in pairs(ownedBuildings) do
            building.unit:Update()
            -- The client removes a building that has fallen. Put its ruin there instead.
            if not building.hasFallen and not building.fighter.IsAlive then
                building.hasFallen = true
                local kind = BuildingKinds[building.kind]
                local wasRuinFromStart = building.hp == 0
                local ruin = wasRuinFromStart and kind.ruin or kind.falling
                building.ruin = ResourcesUtil.SpawnFromResId(ruin, nil, building.place, NO_ROTATION, USUAL_SCALE)
            end
        end
    end
end

return Buildings
