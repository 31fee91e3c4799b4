-- Armies on the map. Whoever leads a war, a server or a scene, says here what has happened; the client then shows it.
-- An army is named by its owner and its own number, its figures by numbers of theirs. Ways are lists of nodes.
local Kinds = require 'GameData.Kinds'
local Known = require 'Utils.Known'
local Resources = require 'GameData.Resources'
local ServerTime = require 'Logic.ServerTime'
local Tasks = require 'Utils.Tasks'
local World = require 'Logic.World'
local row = require 'Logic.Config.Row'

local Side = Kinds.Side

local ARMY_UNIT, NO_MONSTER = 2, -1
-- the state of an officer's skill that counts down
local RECOVERING = 1
local WHOLE_ARMY = 'army_default_unit'
-- Percent of its strength that an army gains in a second by itself: so little that its figures only glow, for each real gain is told.
local RECOVERY = 0.001

-- So far from its node an army may be seen, and a figure from its place: vehicles that halt as far away as they are large stand in each other.
local FAR, NEAR = 4, 0.5

local FIGURES = 'assets/trelm/hotfixresources/instancedunits/'
local MODELS = { 'rifleman', 'tank', 'tankdestroyer', 'rocketcarrier', 'selfpropelledgun', 'fieldgun', 'truck' }

-- Names are written in the colours of their sides.
local NAME_COLOURS = {
    [Side.own] = Color.New(0.949, 0.812, 0.478), [Side.enemy] = Color.New(0.961, 0.557, 0.463),
    [Side.ally] = Color.New(0.612, 0.812, 0.910), [Side.nobody] = Color.New(0.847, 0.824, 0.745),
}

local Armies = {
    -- Called with an army's owner and number once nobody of it is left.
    OnDead = function() end,
}

-- By owner and number.
local armies = {}
local fallen = {}

local function find(owner, id) return armies[owner] and armies[owner][id] end

-- What the client knows as this army's kind: each side has figures in its own colours.
local function kindOf(army) return army.side * 100 + army.kind end

local function update(army, figures, hps, isBattle)
    army.unit:UpdateCombatTroop(army.level or 1, figures, hps, isBattle, ServerTime.Now(), Vector3.New())
    for _, figure in ipairs(army.troop.m_units) do figure.fNearbyDist = NEAR end
end

-- Loads all that battles need ahead, behind a loading screen: else the first armies that come into sight would halt the picture.
function Armies.Prepare()
    for name in pairs(Resources) do ResourcesUtil.WarmUpGameRes(name) end
    for _, model in ipairs(MODELS) do ResourcesUtil.WarmUpAsset(FIGURES .. model .. '.prefab') end
end

-- The next part may need a frame of its own; until then the army may have gone.
local function hasTime(army)
    Tasks.Pause()
    return find(army.owner, army.id) == army
end

-- An army appears.
--   owner, id, side, guild     whose it is
--   kind                       a row of GameData/Armies
--   x, z or node, facing       where it stands, and where it looks: { x, z }
--   figures, hps, hp           the numbers of its figures, what each has left (all when left out), and what one has at full strength
--   size                       of how many figures it is at full strength, when some are missing
--   name, level, power, range  for its sign, which one without a name lacks; range is that of guns
--   stars, monster             as texts like '7.1'; the level of a horde that belongs to nobody
function Armies.Appear(army)
    local owner, id, kind = army.owner, army.id, row('Armies', kindOf(army))
    local mesh = row('Meshes', kind.meshes[1] or 0)
    if find(owner, id) then Armies.Leave(owner, id) end
    if army.node then army.x, army.z = World.PlaceOf(army.node) else army.node = World.NodeAt(army.x, army.z) end
    local place = Vector3.New(army.x, 0, army.z)

    local unit = DataCacheUtil.CreateBaseUnit(ARMY_UNIT)
    unit:SetOwnerIdAndUniqueId(owner, id)
    unit:CreateTickGroup()
    unit:CreateMovePathIds()
    MapUnitUtil.AddUnitFromLua(owner, id, unit)
    unit:SetMonsterData(false, NO_MONSTER, false)
    unit:SetGuild(army.guild or owner)
    unit:SetObjPos(place)
    unit:SetState(EArmyState.Idle, false)
    unit._fwdDir = army.facing and Vector3.New(army.facing[1], 0, army.facing[2]) or Vector3.New(0, 0, 1)
    unit.SinglePower = army.power or 0
    unit:CreateArmyCombatTroop(place)
    unit:SetAreaId(army.node)
    local troop = unit:GetBindedTroop()
    troop:InitCreateUnits(army.range or 0, WHOLE_ARMY, army.size or #army.figures, army.hp, kindOf(army), mesh and mesh.type or 0)
    troop:SetServerMoveSpeed(kind.speed, kind.speed / 2)
    troop:SetDefaultMoveSpeed()
    army.unit, army.troop, army.speed, army.isComplete = unit, troop, kind.speed, false
    armies[owner] = armies[owner] or {}
    armies[owner][id] = army
    if not hasTime(army) then return end
    if army.name then
        troop:InitHeadBar(army.name, army.monster or 0, kind.icon, army.side, true, army.level or 1, army.stars or '', NAME_COLOURS[army.side], true)
    end
    if not hasTime(army) then return end
    update(army, army.figures, army.hps or {}, false)
    troop:PostInitUnits(NO_MONSTER)
    unit:OnCreated()
    unit:SetDeadNotify(true)
    army.isComplete = true
end

-- It is gone from the map, with all its figures.
function Armies.Leave(owner, id)
    local army = find(owner, id)
    if not army then return end
    armies[owner][id] = nil
    -- nobody has died: the news would reach the next army of this number
    army.unit:SetDeadNotify(false)
    MapUnitUtil.RemoveUnitFromLua(owner, id)
end

function Armies.Clear()
    for owner, owned in pairs(armies) do
        for id in pairs(owned) do Armies.Leave(owner, id) end
    end
end

-- Where it is now.
function Armies.PlaceOf(owner, id)
    local army = find(owner, id)
    if army then return army.x, army.z end
end

-- The player has chosen it, or no longer.
function Armies.Mark(owner, id, isChosen)
    local army = find(owner, id)
    if army then army.unit.isArmySelected = isChosen end
end

function Armies.ShowSign(owner, id, isShown)
    local army = find(owner, id)
    if army then army.troop:SetHeadBarEnable(isShown) end
end

-- It marches along a way, also out of a fight.
function Armies.March(owner, id, way, speed)
    local army = find(owner, id)
    if not army then return end
    army.way, army.next, army.speed = way, 1, speed or row('Armies', kindOf(army)).speed
    army.unit:UpdateRecoverSpeed(0)
    army.unit:SetState(EArmyState.Move, false)
    army.unit._movePathIds = way
    army.troop:SetMoveSpeed(army.speed)
    army.troop:ChangeStateToMove(way, true)
end

-- It is on this node. Who is seen far from there, as after a wait, is put there.
function Armies.Place(owner, id, node)
    local army = find(owner, id)
    if not army then return end
    local x, z = World.PlaceOf(node)
    army.node = node
    if (army.x - x) ^ 2 + (army.z - z) ^ 2 < FAR ^ 2 then return end
    army.way, army.x, army.z = nil, x, z
    army.unit:SetAreaId(node)
    army.troop:Teleport(Vector3.New(x, 0, z), false)
end

function Armies.Halt(owner, id)
    local army = find(owner, id)
    if not army then return end
    army.way = nil
    army.unit:SetState(EArmyState.Idle, false)
    army.troop:ChangeStateToIdle()
end

-- In the middle of its node, where an emplacement stands. It has to know that itself: the player may look at another map.
local function settle(army)
    army.way, army.x, army.z = nil, World.PlaceOf(army.node)
    army.unit:SetAreaId(army.node)
    army.unit:SetObjPos(Vector3.New(army.x, 0, army.z))
end

-- It begins to fight another army, once it is ready: towed guns need some seconds to reach their places and unfold.
function Armies.Fight(owner, id, targetOwner, targetId, seconds)
    local army = find(owner, id)
    if not army then return end
    -- its figures would go on to the end of their way
    if army.way then army.troop:ChangeStateToIdle() end
    army.way = nil
    if seconds then settle(army) end
    army.unit:SetState(EArmyState.Attack, true)
    army.unit:AddBattleTarget(targetOwner, targetId)
    for _, figure in ipairs(army.figures) do army.unit:InitUnitEnterTime(figure, seconds or 0) end
    army.troop:ChangeStateToAttack()
end

-- The fight is over for it; what was reported until then is still shown.
function Armies.Rest(owner, id)
    local army = find(owner, id)
    if army then army.unit:SetState(EArmyState.Idle, false) end
end

function Armies.Aim(owner, id, figure, targetOwner, targetId, target)
    local army = find(owner, id)
    if army then army.unit:AttackSwitchTarget(figure, targetOwner, targetId, target) end
end

-- A figure has hit another.
--   figure, weapon                     who, and with what
--   targetOwner, targetId, target      whom; without a target the shot only splashes
--   left, isKill, isPierced            what the target has left
--   splash, deaths                     what all of its army lose, and whom that kills
function Armies.Hit(owner, id, hit)
    local army = find(owner, id)
    if not army then return end
    if hit.target then
        army.unit:AddBattleDamage(
            hit.figure, hit.weapon, hit.targetOwner, hit.targetId, hit.target, hit.left, hit.splash or 0, hit.isKill or false, hit.isPierced or false, hit.deaths)
    else
        army.unit:AddBattleAoe(hit.figure, hit.weapon, hit.targetOwner, hit.targetId, 0, hit.splash, hit.deaths)
    end
end

-- A weapon with many shots begins or ends to reload.
function Armies.Reload(owner, id, figure, weapon, isBegun)
    local army = find(owner, id)
    if army then army.unit:AddBattleReloading(figure, weapon, isBegun and 1 or 2) end
end

-- What the whole army has now: who is missing has died, who is new joins. Outside of fights it gets better until it marches.
function Armies.Count(owner, id, figures, hps)
    local army = find(owner, id)
    if not army then return end
    update(army, figures, hps, army.unit.IsBattle)
    army.unit:UpdateRecoverSpeed(RECOVERY)
end

-- Towed guns unfold and dig in on the nearest node, which takes them some seconds; 0 when they have done it before they were seen.
function Armies.DigIn(owner, id, seconds)
    local army = find(owner, id)
    if not army then return end
    settle(army)
    army.unit:SetState(EArmyState.Idle, false)
    army.troop:ChangeStateToEntrenchment(seconds, seconds, seconds == 0)
    if seconds > 0 then return end
    -- the first update digs them in, the second one builds around them
    for _ = 1, 2 do army.unit:Update() end
    army.troop:ChangeStateToIdle()
end

-- Infantry builds a bunker and goes inside, waits there, fights from it, and leaves it again.
local BUNKER = Known('Armies.UseBunker', {
    enter = { state = EArmyState.Bunker_Transfer_In, order = 'ChangeStateToBunkerIn' }, wait = { state = EArmyState.Bunker_Idle, order = 'ChangeStateToBunkerIdle' },
    fight = { state = EArmyState.Bunker_Attack, order = 'ChangeStateToBunkerAttack' }, leave = { state = EArmyState.Bunker_Transfer_Out, order = 'ChangeStateToBunkerOut' },
})

function Armies.UseBunker(owner, id, what, targetOwner, targetId)
    local army, use = find(owner, id), BUNKER[what]
    if not army then return end
    army.way = nil
    army.unit:SetState(use.state, what == 'fight')
    if targetOwner then army.unit:AddBattleTarget(targetOwner, targetId) end
    army.troop[use.order](army.troop)
end

-- Around the middle of a garrison each figure goes to a place of its own and looks along a direction; who finds none vanishes in the last one.
-- Both are lists of x, y and z.
function Armies.Garrison(owner, id, x, z, places, directions, isThere)
    local army = find(owner, id)
    if not army then return end
    army.way, army.x, army.z = nil, x, z
    army.unit:SetObjPos(Vector3.New(x, 0, z))
    army.unit:SetState(EArmyState.Garrison, false)
    army.troop:ChangeStateToGarrison(places, directions, isThere)
end

-- An officer leads it, with a skill that may recover: times are in milliseconds.
function Armies.Appoint(owner, id, officer, skill, left, all)
    local army = find(owner, id)
    if army then army.unit:UpdateOfficer(1, officer, skill, RECOVERING, 0, left or 0, all or 0, '') end
end

-- The officer strikes another army: each of its figures loses as much, and some die.
function Armies.Strike(owner, id, officer, targetOwner, targetId, damage, deaths)
    local army, target = find(owner, id), MapUnitUtil.GetUnit(targetOwner, targetId)
    if army and target then army.unit:AddOfficerSkillDamage(officer, target, damage, deaths) end
end

function Armies.Heal(owner, id, officer, targetOwner, targetId, hp)
    local army, target = find(owner, id), MapUnitUtil.GetUnit(targetOwner, targetId)
    if army and target then army.unit:AddOfficerSkillHpChange(officer, target, hp) end
end

-- Moves an army on its way by what it can do in a step.
local function follow(army, delta)
    local left = army.speed * delta
    while army.way and left > 0 do
        local x, z = World.PlaceOf(army.way[army.next])
        local dx, dz = x - army.x, z - army.z
        local distance = math.sqrt(dx * dx + dz * dz)
        if distance > left then
            army.x, army.z = army.x + dx / distance * left, army.z + dz / distance * left
            break
        end
        army.node = army.way[army.next]
        army.unit:SetAreaId(army.node)
        army.x, army.z, left, army.next = x, z, left - distance, army.next + 1
        if army.next > #army.way then
            army.way = nil
            army.unit:SetState(EArmyState.Idle, army.unit.IsBattle)
        end
    end
    army.unit:SetObjPos(Vector3.New(army.x, 0, army.z))
end

-- Once a frame.
function Armies.Step(delta)
    for _, owned in pairs(armies) do
        for _, army in pairs(owned) do
            if army.way then follow(army, delta) end
            if army.isComplete then army.unit:Update() end
        end
    end
    while #fallen > 0 do
        local army = table.remove(fallen)
        -- the next one of its number may be there by now
        if find(army.owner, army.id) == army then
            Armies.Leave(army.owner, army.id)
            Armies.OnDead(army.owner, army.id)
        end
    end
end

-- The client has shown the last death of an army. It is in the middle of a step, so the army goes after that.
function Armies.OnTroopDead(owner, id) fallen[#fallen + 1] = find(owner, id) end

return Armies
