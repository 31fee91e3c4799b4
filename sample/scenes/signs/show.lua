-- Thirty troops that stand still. Each is in one of the states that a sign can show, and loses strength, as do the buildings beside them.
local Armies = require 'Logic.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS, HOWITZERS, HUNTERS, ROCKETS, VILLAGE, DEPOT = 1, 2, 6, 7, 8, 1, 2
local WIDTH, HP = 64, 1000
local COLUMNS, ROWS = 6, 5
local COLUMN_DISTANCE, ROW_DISTANCE = 11, 12
local SHIFT = 4    -- every second column is moved back by this distance
local GAP = 3.5    -- additional distance on both sides of the buildings in the middle

-- The troops of each column, from left to right.
local columns = {
    { kind = TANKS, side = Side.own, name = '1st Armour' },
    { kind = RIFLES, side = Side.enemy, name = 'Red Guard' },
    { kind = HOWITZERS, side = Side.ally, name = 'Northmen' },
    { kind = HUNTERS, side = Side.nobody, name = 'Wild Horde', monster = 12 },
    { kind = ROCKETS, side = Side.own, name = 'Rockets' },
    { kind = RIFLES, side = Side.enemy, name = 'Militia' },
}

local function fight(army)
    army.unit:SetState(EArmyState.Attack, true)
    army.troop:ChangeStateToAttack()
end

-- Functions that bring a troop into a state: fighting, idle, getting ready to fire, selected, and waiting for a rally.
local states = {
    fight,
    function() end,
    function(army)
        fight(army)
        -- The figures need 90 seconds until they can fire.
        for figure = 1, #army.figures do army.unit:InitUnitEnterTime(figure, 90) end
    end,
    function(army) army.unit.isArmySelected = true end,
    function(army) army.unit:SetBitFlag(EObjBitFlag.RallyWait) end,
}

-- The numbers by which the client knows the styles of damage numbers. The last two are for skills that hurt or heal.
local NUMBERS, SKILL, HEALING = { 4, 8, 16, 32, 64, 128 }, 64, 128

local COOLING = 1    -- the state of an officer's skill that is not ready yet
local OFFICER = 2    -- the side of a banner that shows the officer

local armies = {}

local function appear(column, row)
    local kind = columns[column]
    local figures, hps = {}, {}
    for i = 1, 5 do figures[i], hps[i] = i, HP - (column + row) % 5 * 200 end
    local army = {
        owner = kind.side + 1, id = column * 10 + row, side = kind.side, kind = kind.kind, name = kind.name,
        level = (column + row) % 6 + 1, stars = row == 3 and '7.1' or '',
        x = (row - 3) * ROW_DISTANCE + column % 2 * SHIFT,
        z = (column - 3.5) * COLUMN_DISTANCE + (column > 3 and GAP or -GAP),
        figures = figures, hps = hps, hp = HP, power = 12400, monster = kind.monster,
    }
    Armies.Appear(army)
    -- The player's own troops have two officers each. The first one is shown on the banner.
    if kind.side == Side.own then
        -- The skill of the first officer needs 40 seconds to get ready again, and 30 of them are left.
        army.troop:UpdateOfficer(1, 'first', 0, COOLING, 0, 30000, 40000, 0, 'Officer_' .. row % 3 + 1)
        army.troop:UpdateOfficer(2, 'second', 0, 0, 0, 0, 0, 0, 'Officer_' .. (row + 1) % 3 + 1)
    end
    states[(column + row) % #states + 1](army)
    armies[#armies + 1] = army
end

-- Every second, all troops and their figures lose strength. Skills hurt or heal some of the troops.
local second = 0
local function lose()
    second = second + 1
    for i, army in ipairs(armies) do
        -- With "true", the client also shows the number.
        army.troop:AddTroopLeaderHP(-i * 7, true)
        if i % 5 == 0 then army.troop:AddTroopLeaderHpBySkill(-120, SKILL, true) end
        if i % 5 == 2 then army.troop:AddTroopLeaderHpBySkill(200, HEALING, true) end
        if army.side == Side.own and i % 2 == 0 then army.troop:ChangeHeadBarType(OFFICER) end
        for figure = 1, 5 do
            army.troop.m_units[figure]:ShowDamageNum(i + figure * 21, NUMBERS[(figure + i) % #NUMBERS + 1])
        end
    end
    LuaAssistantCommonUtil.CallDelay(lose, 1)
end

require 'Logic.Session'.player.id = 1
World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
LuaAssistantCommonUtil.CallDelay(function()
    MapMgr.Instance:CreateMapArea()
    for column = 1, COLUMNS do
        for row = 1, ROWS do appear(column, row) end
    end
    -- Three buildings with different strengths stand in the middle.
    for id, share in ipairs { 1, 0.6, 0.3 } do
        Buildings.Appear {
            owner = Side.enemy + 1, id = id, side = Side.enemy, kind = id == 1 and VILLAGE or DEPOT, army = TANKS,
            x = (id - 2) * ROW_DISTANCE - 1, z = 0, hp = HP * share, most = HP,
        }
        Buildings.SetFighting(Side.enemy + 1, id, true)
    end
    Buildings.Choose(Side.enemy + 1, 1, true)
    lose()
end, 0.2)
