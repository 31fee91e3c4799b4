-- Tanks drive in and soldiers run up; then all of them die at the same moment.
local Armies = require 'Logic.Armies'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS = 1, 2
local WIDTH, HP = 64, 100
local EXPLODES = 1

local function node(column, row) return column + row * WIDTH end

local function appear(id, side, kind, count, row)
    local figures = {}
    for i = 1, count do figures[i] = i end
    Armies.Appear { owner = 1 + side, id = id, side = side, kind = kind, node = node(35, row), facing = { -1, 0 }, figures = figures, hp = HP }
    Armies.March(1 + side, id, { node(34, row), node(33, row), node(32, row) })
end

local function die(owner, id)
    local troop = MapUnitUtil.GetUnit(owner, id):GetBindedTroop()
    for _, figure in ipairs(troop.m_units) do figure:Hurted(nil, true, HP, EXPLODES) end
end

World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
LuaAssistantCommonUtil.CallDelay(function()
    MapMgr.Instance:CreateMapArea()
    appear(1, Side.own, TANKS, 4, 31)
    appear(2, Side.enemy, RIFLES, 10, 33)
    LuaAssistantCommonUtil.CallDelay(function()
        die(1, 1)
        die(2, 2)
    end, 4)
end, 0.2)
