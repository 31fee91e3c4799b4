-- Turns the server's messages about the war into orders for the armies on the map.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Known = require 'Utils.Known'
local Land = require 'Logic.Land'
local Session = require 'Logic.Session'
local World = require 'Logic.World'

-- Seconds after which no shot can still be in the air.
local LAST_SHOT = 8

-- An army counts as arrived within this distance of its goal. Where somebody stands in the way, or a village, it halts up to four nodes
-- beside the goal, and a node is 5 wide.
local BESIDE = 21

-- The guild of the player and all allies, and the army whose weapons defend buildings.
local FRIENDS, DEFENCE = 1, 2
-- In the server's messages, kinds above this number are buildings.
local BUILDINGS = 50
-- The names of the officers, by the number of their skill.
local OFFICERS = { 'Vera', 'Noor' }

local War = {
    -- What an army does, as the server numbers it.
    State = Known('War.State', { waiting = 0, marching = 1, fighting = 2, retreating = 3, dugIn = 4 }),
    Relation = require('GameData.Kinds').Side,
    -- All armies by their numbers, as the server has described them.
    armies = {},
    -- The nodes to which the player has sent armies, by the same numbers. They are kept while the player is away from the map.
    goals = {},
    -- OnChange is called with an army whenever something about it has changed, OnArrived when an army has arrived where the player has sent
    -- it.
    OnChange = function() end,
    OnArrived = function() end,
    -- Set while the player chooses a target. It is called with what the player touches.
    chooseTarget = nil,
}

local selected

-- Marks an army as chosen, in place of the previous one.
function War.Select(army)
    if selected then Armies.Mark(selected.side, selected.id, false) end
    selected = army
    if army then Armies.Mark(army.side, army.id, true) end
end

-- Called when the server has refused the order for the chosen army. The next halt of this army is then no arrival.
function War.ForgetGoal()
    if selected then War.goals[selected.id] = nil end
end

function War.IsFoe(side) return side.relation == War.Relation.enemy or side.relation == War.Relation.nobody end

-- Updates whether the player sees an army. Enemies are only seen in uncovered land.
local function look(army)
    local x, z = Armies.PlaceOf(army.side, army.id)
    if not x then return end
    local node = World.Shown():GetNodeCoord(x, z)
    army.isSeen = not War.IsFoe(army.owner) or FogOfWarUtil.GetAreaFogData(node.x, node.y) == 1
    Armies.ShowSign(army.side, army.id, army.isSeen)
end

-- Updates which armies the player sees. Called now and then, because armies march and the fog opens.
function War.LookAround()
    for _, army in pairs(War.armies) do look(army) end
end

-- Returns the numbers of the living figures, and the hit points that each has left.
local function living(hps)
    local figures, left = {}, {}
    for figure, hp in ipairs(hps) do
        if hp > 0 then figures[#figures + 1], left[#left + 1] = figure, hp end
    end
    return figures, left
end

-- Returns the speed at which an army arrives together with the server's army, from where the player sees it now.
local function speedOn(army, march)
    local x, z = Armies.PlaceOf(army.side, army.id)
    -- A building is no army on the map, and does not march.
    if not x then return end
    local length = 0
    for _, node in ipairs(march.way) do
        local nextX, nextZ = World.PlaceOf(node)
        length, x, z = length + math.sqrt((nextX - x) ^ 2 + (nextZ - z) ^ 2), nextX, nextZ
    end
    return length / math.max(march.milliseconds / 1000, 0.1)
end

-- Returns the way on the ground from one node to another, as x and z.
local function between(from, to)
    local fromX, fromZ = World.PlaceOf(from)
    local x, z = World.PlaceOf(to)
    return x - fromX, z - fromZ
end

local function isAt(army, goal)
    if not goal then return false end
    local x, z = between(army.node, goal)
    return x ^ 2 + z ^ 2 < BESIDE ^ 2
end

-- Changes what an army does, and whom it fights. Infantry leaves its bunker for that. A building that nobody attacks any more stops
-- fighting.
local function turnTo(army, state, target)
    local before = army.target
    if army.state == War.State.dugIn and state ~= army.state then Armies.UseBunker(army.side, army.id, 'leave') end
    army.state, army.target = state, target
    if target and target.isBuilding then Buildings.SetFighting(target.side, target.id, true) end
    if not before or before == target or not before.isBuilding then return end
    for _, other in pairs(War.armies) do
        if other.target == before then return end
    end
    Buildings.SetFighting(before.side, before.id, false)
end

-- Handles a message about an army. The message is ignored if the army does not exist any more, or if the player has left the map.
local function hear(name, handle)
    Session.Hear(name, function(message)
        local army = War.armies[message.army]
        if not World.Shown() or not army then return DebugUtil.LogI(('%s came for army %d, which is gone.'):format(name, message.army)) end
        handle(army, message)
        War.OnChange(army)
    end)
end

Session.Hear('Army', function(army)
    local side = Land.sides[army.side]
    if not World.Shown() or not side then return DebugUtil.LogI(('Army %d came for a map that is gone.'):format(army.id)) end
    local figures, left = living(army.hps)
    War.armies[army.id] = army
    army.owner, army.isBuilding = side, army.kind > BUILDINGS
    -- Armies of the same guild do not fight each other.
    local guild = War.IsFoe(side) and side.id or FRIENDS
    if army.isBuilding then
        Buildings.Leave(side.id, army.id)
        return Buildings.Appear {
            owner = side.id, id = army.id, side = side.relation, guild = guild, kind = army.kind - BUILDINGS, army = DEFENCE, node = army.node, hp = left[1] or 0, most = army.hp,
        }
    end
    local x, z = between(army.looksFrom, army.looksTo)
    Armies.Appear {
        owner = side.id, id = army.id, side = side.relation, guild = guild, kind = army.kind, node = army.node, figures = figures, hps = left, hp = army.hp, size = #army.hps,
        name = army.name, power = army.power, range = army.range, facing = (x ~= 0 or z ~= 0) and { x, z } or nil,
    }
    local officer = OFFICERS[army.officer]
    if officer then Armies.Appoint(side.id, army.id, officer, army.officer) end
    if army.state == War.State.dugIn then Armies.UseBunker(side.id, army.id, 'wait')
    elseif army.isReady == 1 and ArmyKinds[army.kind].ready then Armies.DigIn(side.id, army.id, 0)
    end
    look(army)
    War.OnChange(army)
end)

hear('Marches', function(army, march)
    turnTo(army, march.state)
    army.isReady = 0
    army.arrives = TimeStampUtil.GetCurrentTime() + march.milliseconds / 1000
    Armies.March(army.side, army.id, march.way, speedOn(army, march))
end)

hear('Halts', function(army, halt)
    local before = army.state
    turnTo(army, halt.state)
    army.node = halt.node
    Armies.Place(army.side, army.id, army.node)
    if army.state == War.State.dugIn then Armies.UseBunker(army.side, army.id, before == army.state and 'wait' or 'enter')
    -- Do not stop its figures, because their last shots are still being shown.
    elseif before == War.State.fighting then Armies.Rest(army.side, army.id)
    else Armies.Halt(army.side, army.id) end
    if isAt(army, War.goals[army.id]) then War.OnArrived(army) end
    War.goals[army.id] = nil
end)

hear('Fights', function(army, fight)
    turnTo(army, fight.state, War.armies[fight.target])
    army.node = fight.node
    Armies.Place(army.side, army.id, army.node)
    if not army.target then return end
    if army.state == War.State.dugIn then Armies.UseBunker(army.side, army.id, 'fight', army.target.side, army.target.id)
    else
        local ready = ArmyKinds[army.kind].ready
        Armies.Fight(army.side, army.id, army.target.side, army.target.id, ready and army.isReady == 1 and 0 or ready)
    end
end)

-- Returns the name of an army's officer. The skill also works without one, if the server has not named the officer.
local function officerOf(army) return OFFICERS[army.officer] or '' end

-- A building has a single figure with the number 0.
local function figureOf(target, figure) return target.isBuilding and 0 or figure end

hear('Target', function(army, aim)
    local target = War.armies[aim.targetArmy]
    if target then Armies.Aim(army.side, army.id, aim.figure, target.side, target.id, figureOf(target, aim.target)) end
end)

hear('Hit', function(army, hit)
    local target = War.armies[hit.targetArmy]
    if not target then return end
    target.hps[hit.target] = hit.left
    for figure, hp in ipairs(target.hps) do target.hps[figure] = math.max(0, hp - hit.splash) end
    Armies.Hit(army.side, army.id, {
        figure = hit.figure, weapon = hit.weapon, targetOwner = target.side, targetId = target.id, target = figureOf(target, hit.target),
        left = hit.left, isKill = hit.isKill == 1, splash = hit.splash, deaths = hit.deaths,
    })
    War.OnChange(target)
end)

hear('Reloading', function(army, reloading) Armies.Reload(army.side, army.id, reloading.figure, reloading.weapon, reloading.isBegun == 1) end)

hear('Health', function(army, health)
    army.hps = health.hps
    Armies.Count(army.side, army.id, living(health.hps))
end)

hear('Strike', function(army, strike)
    local target = War.armies[strike.target]
    if not target then return end
    for figure, hp in ipairs(target.hps) do target.hps[figure] = math.max(0, hp - strike.damage) end
    Armies.Strike(army.side, army.id, officerOf(army), target.side, target.id, strike.damage, strike.deaths)
    War.OnChange(target)
end)

hear('Heal', function(army, heal)
    local target = War.armies[heal.target]
    if not target then return end
    for figure, hp in ipairs(target.hps) do target.hps[figure] = hp > 0 and math.min(target.hp, hp + heal.hp) or 0 end
    Armies.Heal(army.side, army.id, officerOf(army), target.side, target.id, heal.hp)
    War.OnChange(target)
end)

-- Removes an army when its last figures have had the time to fall. Figures that still stand then have missed a message.
hear('Gone', function(army)
    War.armies[army.id], War.goals[army.id] = nil, nil
    turnTo(army, army.state)
    -- The ruin of a building stays on the map.
    if army.isBuilding then return end
    LuaAssistantCommonUtil.CallDelay(function()
        if not War.armies[army.id] then Armies.Leave(army.side, army.id) end
    end, LAST_SHOT)
end)

function War.Clear()
    War.armies, selected = {}, nil
    Armies.Clear()
    Buildings.Clear()
end

return War
