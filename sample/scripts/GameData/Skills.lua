-- Skills of officers, each with the figures that act it out.
local Kinds = require 'GameData.Kinds'

return {
    -- a salvo on the target
    [1] = {
        figures = {
            ['1_1'] = {
                mesh = 3, place = Kinds.SkillPlace.target, clip = Kinds.Clip.fire, fireDelay = 0.4, hitDelay = 0.8, damageDelay = 0.9, damage = 100,
                appears = { 0, 0.5 }, leaves = { 3, 3.5 }, at = { 0, 0, -4 }, flash = 'Flash', hurt = 'Explosion', dirt = 'Explosion', throws = true,
                bullet = Kinds.Bullet.arc, trail = 'Smoke', params = { 35, 50 }, miss = { 2, 2, 15 },
            },
        },
    },
}
