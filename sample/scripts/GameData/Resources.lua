-- What resource ids stand for. An effect also has a fine form, which the client asks for by the ending "_hd".
local Pool = require('GameData.Kinds').Pool

local EFFECTS = 'assets/scenes/effects/'

local smoke = { path = EFFECTS .. 'smoke.prefab', pool = Pool.effect, most = 20, life = 2, category = 1 }
local explosion = { path = EFFECTS .. 'explosion.prefab', pool = Pool.effect, most = 10, life = 1, category = 2 }
local flash = { path = EFFECTS .. 'flash.prefab', pool = Pool.effect, most = 20, life = 0.6, category = 3 }

return {
    Smoke = smoke, Smoke_hd = smoke,
    Dust = smoke, Dust_hd = smoke,
    Explosion = explosion, Explosion_hd = explosion,
    Flash = flash, Flash_hd = flash,
    Tank = { path = 'assets/trelm/hotfixresources/instancedunits/tank.glb', pool = Pool.own, most = 4, life = 0, category = 0 },
}
