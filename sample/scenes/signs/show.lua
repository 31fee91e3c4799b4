-- Thirty troops that stand still, each in one of the states that its sign can show, and what they and a building lose.
local Armies = require 'Logic.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS, HOWITZERS, HUNTERS, ROCKETS, VILLAGE, DEPOT = 1, 2, 6, 7, 8, 1, 2
local WIDTH, HP = 64, 1000
local COLUMNS, ROWS, BESIDE, BEHIND, SHIFT = 6, 5, 11, 12, 4
-- how much further the halves are apart, for the buildings between them
local GAP = 3.5

-- What the troops of a column are, from left to right.
local columns = {
    { kind = TANKS, side = Side.own, name = '1st Armour' }, { kind = RIFLES, side = Side.enemy, name = 'Red Guard' }, { kind = HOWITZERS, side = Side.ally, name = 'Northmen' },
    { kind = HUNTERS, side = Side.nobody, name = 'Wild Horde', monster = 12 }, { kind = ROCKETS, side = Side.own, name = 'Rockets' }, { kind = RIFLES, side = Side.enemy, name = 'Militia' },
}

local function fight(army)
    army.unit:SetState(EArmyState.Attack, true)
    army.troop:ChangeStateToAttack()
end

local states = {
    fight,
    function() end,
    function(army)
        fight(army)
        for figure = 1, #army.figures do army.unit:InitUnitEnterTime(figure, 90) end
    end,
    function(army) army.unit.isArmySelected = true end,
    function(army) army.unit:SetBitFlag(EObjBitFlag.RallyWait) end,
}

-- How the numbers of single figures look, and those of skills on a whole troop.
local NUMBERS, SKILL, HEALING = { 4, 8, 16, 32, 64, 128 }, 64, 128

-- How an officer's skill gets ready, and which side of a banner is shown.
local COOLING, OFFICER = 1, 2

local armies = {}

local function appear(column, row)
    local kind = columns[column]
    local figures, hps = {}, {}
    for i = 1, 5 do figures[i], hps[i] = i, HP - (column + row) % 5 * 200 end
    local army = {
        owner = kind.side + 1, id = column * 10 + row, side = kind.side, kind = kind.kind, name = kind.name, level = (column + row) % 6 + 1, stars = row == 3 and '7.1' or '',
        x = (row - 3) * BEHIND + column % 2 * SHIFT, z = (column - 3.5) * BESIDE + (column > 3 and GAP or -GAP), figures = figures, hps = hps, hp = HP, power = 12400, monster = kind.monster,
    }
    Armies.Appear(army)
    -- the player's own have officers; those who lead a column look out of its banners
    if kind.side == Side.own then
        army.troop:UpdateOfficer(1, 'first', 0, COOLING, 0, 30000, 40000, 0, 'Officer_' .. row % 3 + 1)
        army.troop:UpdateOfficer(2, 'second', 0, 0, 0, 0, 0, 0, 'Officer_' .. (row + 1) % 3 + 1)
    end
    states[(column + row) % #states + 1](army)
    armies[#armies + 1] = army
end

-- Each second every troop loses something, and its figures one after the other.
local second = 0
local function lose()
    second = second + 1
    for place, army in ipairs(armies) do
        army.troop:AddTroopLeaderHP(-place * 7, true)
        if place % 5 == 0 then army.troop:AddTroopLeaderHpBySkill(-120, SKILL, true) end
        if place % 5 == 2 then army.troop:AddTroopLeaderHpBySkill(200, HEALING, true) end
        if army.side == Side.own and place % 2 == 0 then army.troop:ChangeHeadBarType(OFFICER) end
        for figure = 1, 5 do army.troop.m_units[figure]:ShowDamageNum(place + figure * 21, NUMBERS[(figure + place) % #NUMBERS + 1]) end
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
    for place, part in ipairs { 1, 0.6, 0.3 } do
        Buildings.Appear { owner = Side.enemy + 1, id = place, side = Side.enemy, kind = place == 1 and VILLAGE or DEPOT, army = TANKS, x = (place - 2) * BEHIND - 1, z = 0, hp = HP * part, most = HP }
        Buildings.SetFighting(Side.enemy + 1, place, true)
    end
    Buildings.Choose(Side.enemy + 1, 1, true)
    lose()
end, 0.2)
