-- A small battle. This script decides what happens and reports it to the client, as a server would.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'

local RIFLES, TANKS = 1, 2

-- The armies, with the columns from which and to which they march, and the owner and id of the army that they fight. The owner 1 is the
-- player, and 2 is the enemy.
local forces = {
    { owner = 1, id = 1, kind = TANKS, count = 5, hp = 300, name = '1st Armour', row = -2, from = 6, to = 2, target = { 2, 1 } },
    { owner = 1, id = 2, kind = RIFLES, count = 10, hp = 100, name = 'Rifles', row = 1, from = 6, to = 2, target = { 2, 2 } },
    { owner = 2, id = 1, kind = RIFLES, count = 12, hp = 100, name = 'Militia', row = -2, from = -5, to = -1, target = { 1, 1 } },
    { owner = 2, id = 2, kind = TANKS, count = 3, hp = 300, name = 'Red Guard', row = 1, from = -5, to = -1, target = { 1, 2 } },
}

-- Average damage of a shot, by the kind of the shooter and of the target.
local DAMAGE = { [RIFLES] = { [RIFLES] = 30, [TANKS] = 12 }, [TANKS] = { [RIFLES] = 90, [TANKS] = 130 } }
-- Average number of seconds between two shots of a figure.
local PAUSE = { [RIFLES] = 1.4, [TANKS] = 2.6 }
-- Riflemen sometimes throw a grenade instead: the number of this weapon, its damage and its probability.
local GRENADE, GRENADE_DAMAGE, GRENADE_CHANCE = 2, 110, 0.08
local MARCH = 9           -- seconds until the armies meet
local RETREAT_AT = 0.3    -- an army retreats when only this share of its figures is alive
local STEP = 0.2          -- seconds between two steps of the battle

local function each(call)
    for _, force in ipairs(forces) do call(force) end
end

local function find(owner, id)
    for _, force in ipairs(forces) do
        if force.owner == owner and force.id == id then return force end
    end
end

-- Returns the numbers of all figures of an army that are alive.
local function living(force)
    local list = {}
    for figure = 1, force.count do
        if force.hps[figure] > 0 then list[#list + 1] = figure end
    end
    return list
end

local function appear(force)
    force.hps = {}             -- the strength of each figure
    force.untilNextShot = {}   -- the seconds until each figure shoots again
    for i = 1, force.count do
        force.hps[i] = force.hp
        force.untilNextShot[i] = math.random() * PAUSE[force.kind]
    end
    Field.appear(force.owner, force.id, force.kind, force.count, force.from, force.row, force.name, { hp = force.hp })
end

-- Lets an army march along its row, from one column to another.
local function march(force, from, to)
    local way, step = {}, to > from and 1 or -1
    for column = from + step, to, step do way[#way + 1] = Field.node(column, force.row) end
    Armies.March(force.owner, force.id, way)
end

-- A figure shoots at a random figure of the enemy. Every fourth shot misses, and the damage of the others varies.
local function shoot(force, figure, foe)
    local targets = living(foe)
    local target, kind = targets[math.random(#targets)], ArmyKinds[force.kind]
    local isGrenade = kind.secondWeapon == GRENADE and math.random() < GRENADE_CHANCE
    local averageDamage = isGrenade and GRENADE_DAMAGE or DAMAGE[force.kind][foe.kind]
    local damage = math.random() < 0.25 and 0 or math.floor(averageDamage * (0.6 + 0.8 * math.random()))
    local left = math.max(0, foe.hps[target] - damage)
    foe.hps[target] = left
    Armies.Aim(force.owner, force.id, figure, foe.owner, foe.id, target)
    Armies.Hit(force.owner, force.id, {
        figure = figure, weapon = isGrenade and kind.secondWeapon or kind.weapon,
        targetOwner = foe.owner, targetId = foe.id, target = target, left = left, isKill = left == 0, isPierced = damage > 150,
    })
end

-- Advances the fight of an army by some seconds. The army stops when its enemy is dead, and retreats after heavy losses.
local function fight(force, delta)
    local foe = find(force.target[1], force.target[2])
    local own, others = living(force), living(foe)
    if #own == 0 then return end
    if #others == 0 then
        force.isFighting = false
        return Armies.Rest(force.owner, force.id)
    end
    if #own / force.count <= RETREAT_AT then
        force.isFighting = false
        return march(force, force.to, force.from)
    end
    for _, figure in ipairs(own) do
        force.untilNextShot[figure] = force.untilNextShot[figure] - delta
        if force.untilNextShot[figure] <= 0 then
            force.untilNextShot[figure] = PAUSE[force.kind] * (0.7 + 0.6 * math.random())
            if #living(foe) > 0 then shoot(force, figure, foe) end
        end
    end
end

local function step()
    each(function(force)
        if force.isFighting then fight(force, STEP) end
    end)
    Field.after(STEP, step)
end

local function meet()
    each(function(force)
        Armies.Fight(force.owner, force.id, force.target[1], force.target[2])
        force.isFighting = true
    end)
    step()
end

Field.begin(1, function()
    each(appear)
    each(function(force) march(force, force.from, force.to) end)
    Field.after(MARCH, meet)
end)
