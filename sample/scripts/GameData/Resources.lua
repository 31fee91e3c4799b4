-- The templates that belong to the ids of resources. An object that the client releases itself, such as a projectile, smoke or a bar, has
-- no life time and no category. All others disappear by themselves.
local Pool = require('GameData.Kinds').Pool

local HOTFIX = 'assets/trelm/hotfixresources/'
local BATTLE = HOTFIX .. 'effects/battle/'
local BUILDINGS = HOTFIX .. 'buildings/'
local SIGNS = HOTFIX .. 'prefabs/signs/'

local resources = {}

-- If effects have a high quality, the client adds "_hd" to the id. In this game both ids mean the same template.
local function add(name, path, record)
    record.path = path .. '.prefab'
    resources[name] = record
    resources[name .. '_hd'] = record
end

-- Adds an effect that disappears after a number of seconds. Battles show dozens of each effect. In a pool that all effects share, they
-- would be destroyed and created again all the time, so each has its own pool.
local function effect(name, life, file)
    add(name, BATTLE .. (file or name:lower()), { pool = Pool.own, most = 64, life = life, category = 1 })
end

-- Adds an object that stays until the client releases it.
local function kept(name, file, folder)
    add(name, (folder or BATTLE) .. (file or name:lower()), { pool = Pool.own, most = 64, life = 0, category = 0 })
end

local function sign(name) add(name, SIGNS .. name:lower(), { pool = Pool.own, most = 100, life = 0, category = 0 }) end

effect('MuzzleRifle', 0.5)
effect('MuzzleCannon', 1.5)
effect('MuzzleHowitzer', 2)
effect('ShotDust', 1)
effect('Ricochet', 1)
effect('HitSoldier', 0.8)
effect('HitEarth', 0.8)
effect('HitVehicle', 1.5)
effect('HitGround', 2)
effect('HitBuilding', 2)
effect('Explosion', 3)
effect('Wreck', 8)
effect('Crater', 10)
effect('CraterLarge', 10)
effect('Burnt', 16)
effect('Fallen', 14)
effect('Exhaust', 1.5)
effect('Healing', 2)

kept 'DrivingDust'
kept 'HurtSmoke'
kept('TurretSmoke', 'smokeagony')
kept 'Tracer'
kept 'Shell'
kept 'Rocket'
kept 'Grenade'

-- The client itself contains these ids.
kept('Battle_ColliderInstanced', 'collider')
effect('FX_Army_Teleport_01', 2, 'arrival')
effect('FX_Army_Teleport_Infantry', 1, 'teleport')
effect('FX_Army_Teleport_Tank', 1, 'teleport')
for _, name in ipairs {
    'TroopHeadBarRoot', 'TroopHeadBarBattle', 'TroopHeadBarSelected', 'TroopHeadBarReloading', 'TroopHeadBarBunkerHp', 'TroopHeadBarRally',
    'TroopHeadBarName',
    'ArmyHp', 'ArmyLv', 'ArmyHpUpFx', 'BuildingHp',
} do sign(name) end
add('FX_HeadBarBurn', SIGNS .. 'burn', { pool = Pool.effect, most = 0, life = 1, category = 0 })
add('FX_HeadBarSelectBurn', SIGNS .. 'burn', { pool = Pool.effect, most = 0, life = 1, category = 0 })

-- The numbers that show damage and rise from the ground.
for _, style in ipairs { 'Fast', 'Normal', 'Break', 'Skill', 'Heal', 'Troop', 'TroopSkill', 'TroopHeal' } do sign('Number' .. style) end

-- Marks on the ground around the chosen troop, and around the troop that it attacks.
kept('FX_Army_Selected_02', 'selectedtroop')
kept('FX_Army_Selected_02_R', 'attackedtroop')
kept('FX_Army_Selected_Arrow', 'selectedarrow')
kept('FX_Army_Selected_Arrow_R', 'attackedarrow')
kept('FX_Army_Selected_03', 'selectedfigure')
kept('FX_Army_Selected_03_R', 'attackedfigure')
kept('Artillery_Attack_Range', 'gunrange')

-- The bunkers and emplacements in which infantry and guns dig in, with the effects around them.
kept('Pb_Building_SoldierFortress_All', 'bunker', BUILDINGS)
effect('FX_SoldierFortres_Building_Up', 2, 'earthworks')
effect('FX_SoldierFortres_Building_Down', 2, 'dustring')
effect('Pb_Infantry_FireDeath_01', 3, 'bunkerexplosion')
effect('Pb_Infantry_FireDeath_02', 3, 'explosion')
kept('Pb_Building_Emplacement_01', 'emplacement', BUILDINGS)
kept('FX_Artillery_Building', 'digging')
effect('FX_Artillery_Building_over', 2, 'dustring')
effect('FX_Artillery_Building_down', 2, 'dustring')

kept('Depot', 'depot', BUILDINGS)
kept('DepotFalling', 'depotfalling', BUILDINGS)
kept('DepotFallen', 'depotfallen', BUILDINGS)
kept('Village', 'village', BUILDINGS)

return resources
