-- Officers strike and heal. The camera then rises: from afar a skill works as well, without being seen.
local Armies = require 'Logic.Armies'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS = 1, 2
local STRIKE, HEAL = 1, 2
local WIDTH, HP = 64, 400
local COOLDOWN = 10000

math.randomseed(5)

-- seen from the middle of the picture: columns away from the camera are below 0, rows to the left are
local function node(column, row) return WIDTH / 2 + column + (WIDTH / 2 + row) * WIDTH end
local function after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

local function appear(owner, id, kind, count, column, row, name, hp)
    local figures, hps = {}, {}
    for i = 1, count do figures[i], hps[i] = i, hp end
    Armies.Appear {
        owner = owner, id = id, side = owner == 1 and Side.own or Side.enemy, guild = owner, kind = kind, node = node(column, row), facing = { owner == 1 and -1 or 1, 0 },
        figures = figures, hps = hps, hp = HP, name = name, level = 2, power = HP,
    }
end

require 'Logic.Session'.player.id = 1
World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
after(0.2, function()
    MapMgr.Instance:CreateMapArea()
    DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera)
    appear(1, 1, TANKS, 4, 1, -2, '1st Armour', HP)
    appear(1, 2, RIFLES, 8, 0, 1, 'Rifles', HP / 4)
    appear(2, 1, RIFLES, 10, -3, -2, 'Militia', HP)
    Armies.Appoint(1, 1, 'Vera', STRIKE, COOLDOWN, COOLDOWN)
    Armies.Appoint(1, 2, 'Noor', HEAL, COOLDOWN, COOLDOWN)
    after(1, function() Armies.Strike(1, 1, 'Vera', 2, 1, 150, { 3, 7 }) end)
    after(5, function() Armies.Heal(1, 2, 'Noor', 1, 2, 200) end)
    after(7, function()
        DataCacheUtil.SetCurCtrlCamDatas(4, MapMgr.Instance.MainCamera)
        Armies.Strike(1, 1, 'Vera', 2, 1, 150, { 1 })
    end)
    after(8, function() DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera) end)
end)
