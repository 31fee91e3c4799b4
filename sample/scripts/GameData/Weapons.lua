-- Weapons of figures. Times are in seconds; effects are resource ids.
local Bullet = require('GameData.Kinds').Bullet

return {
    -- a rifle
    [1] = {
        clip = 5, reload = 3, interval = 0.8, muzzles = 1, flash = 'Flash', hurt = 'Dust', dirt = 'Dust',
        bullet = Bullet.straight, params = { 60 }, missProbability = 0.4, missLength = 1.5, missWidth = 0.6, fireDelay = 0.05, fireTime = 0.4,
        sound = 'event:/SFX/shot', groupSound = 'event:/SFX/shot', loudest = 4,
    },
    -- a hand grenade
    [2] = {
        clip = 1, reload = 12, interval = 12, muzzles = 1, hurt = 'Explosion', dirt = 'Explosion', throws = true,
        bullet = Bullet.arc, params = { 12, 45 }, missProbability = 1, missLength = 1, missWidth = 1, fireDelay = 0.6, fireTime = 1.4,
    },
    -- the gun of a tank
    [3] = {
        clip = 1, reload = 6, interval = 6, muzzles = 1, flash = 'Flash', hurt = 'Explosion', dirt = 'Dust', crater = 'Dust', throws = true,
        bullet = Bullet.straight, trail = 'Smoke', params = { 90 }, missProbability = 1, missLength = 3, missWidth = 1, fireDelay = 0.05, fireTime = 0.5,
        sound = 'event:/SFX/shot', groupSound = 'event:/SFX/shot', loudest = 2,
        bounce = { effect = 'Flash', bullet = 'Flash', probability = 0.15, randomAngle = 30, offset = 20, steepest = 60, nearest = 4, farthest = 9 },
    },
    -- a field gun
    [4] = {
        clip = 1, reload = 9, interval = 9, muzzles = 1, flash = 'Flash', hurt = 'Explosion', dirt = 'Explosion', crater = 'Dust', throws = true,
        bullet = Bullet.arc, trail = 'Smoke', params = { 35, 50 }, missProbability = 1, missLength = 5, missWidth = 3, fireDelay = 0.1, fireTime = 0.8,
        sound = 'event:/SFX/shot', groupSound = 'event:/SFX/shot', loudest = 2,
    },
    -- a rack of rockets
    [5] = {
        clip = 8, reload = 14, interval = 0.35, muzzles = 8, flash = 'Flash', hurt = 'Explosion', dirt = 'Explosion', crater = 'Dust', throws = true,
        bullet = Bullet.arc, trail = 'Smoke', params = { 30, 45 }, missProbability = 1, missLength = 6, missWidth = 4, fireDelay = 0.05, fireTime = 0.3,
        sound = 'event:/SFX/shot', groupSound = 'event:/SFX/shot', loudest = 3,
    },
}
