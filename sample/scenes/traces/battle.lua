-- What stays of those who went by: tracks and footprints, which fade, and a wreck, which burns and sinks.
local Armies = require 'Logic.Armies'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS = 1, 2
local WIDTH, HP = 64, 400
local DIE = 4

math.randomseed(5)

-- seen from the middle of the picture: columns away from the camera are below 0, rows to the left are
local function node(column, row) return WIDTH / 2 + column + (WIDTH / 2 + row) * WIDTH end
local function after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

local function appear(id, kind, count, column, row, name)
    local figures = {}
    for i = 1, count do figures[i] = i end
    Armies.Appear {
        owner = 1, id = id, side = Side.own, guild = 1, kind = kind, node = node(column, row), facing = { 0, 1 }, figures = figures, hp = HP, name = name, level = 2, power = HP,
    }
end

local function march(id, column, from, to)
    local way = {}
    for row = from, to do way[#way + 1] = node(column, row) end
    Armies.March(1, id, way)
end

require 'Logic.Session'.player.id = 1
World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
after(0.2, function()
    MapMgr.Instance:CreateMapArea()
    DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera)
    appear(1, TANKS, 4, 0, -3, '1st Armour')
    appear(2, RIFLES, 10, -3, -3, 'Rifles')
    march(1, 0, -2, 9)
    march(2, -3, -2, 9)
    -- the second tank is lost on the way
    after(DIE, function() Armies.Count(1, 1, { 1, 3, 4 }, { HP, HP, HP }) end)
end)
