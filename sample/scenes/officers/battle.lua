-- Officers attack and heal. Then the camera rises: from far away, skills have the same effect but are not shown.
local Armies = require 'Logic.Armies'

local RIFLES, TANKS = 1, 2
local STRIKE, HEAL = 1, 2
local HP = 400
local COOLDOWN = 10000    -- milliseconds

-- Returns the strength of eight figures that are badly wounded.
local function wounded()
    local hps = {}
    for figure = 1, 8 do hps[figure] = HP / 4 end
    return hps
end

-- Each army is given by its owner (1 is the player, 2 the enemy) and by its own number.
Field.begin(1, function()
    Field.appear(1, 1, TANKS, 4, 1, -2, '1st Armour', { hp = HP })
    Field.appear(1, 2, RIFLES, 8, 0, 1, 'Rifles', { hp = HP, hps = wounded() })
    Field.appear(2, 1, RIFLES, 10, -3, -2, 'Militia', { hp = HP })
    Armies.Appoint(1, 1, 'Vera', STRIKE, COOLDOWN, COOLDOWN)
    Armies.Appoint(1, 2, 'Noor', HEAL, COOLDOWN, COOLDOWN)
    Field.after(1, function() Armies.Strike(1, 1, 'Vera', 2, 1, 150, { 3, 7 }) end)
    Field.after(5, function() Armies.Heal(1, 2, 'Noor', 1, 2, 200) end)
    Field.after(7, function()
        DataCacheUtil.SetCurCtrlCamDatas(4, MapMgr.Instance.MainCamera)
        Armies.Strike(1, 1, 'Vera', 2, 1, 150, { 1 })
    end)
    Field.after(8, function() DataCacheUtil.SetCurCtrlCamDatas(1, MapMgr.Instance.MainCamera) end)
end)
