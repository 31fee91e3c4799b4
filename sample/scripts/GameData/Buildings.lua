-- Buildings that can be fought over. A village never falls.
return {
    [1] = { type = 2, attacked = 'Dust', damaged = 'Smoke', dead = 'Explosion', hurtPoints = { { 0, 1.5, 1.2 }, { 0.9, 1, 0.8 }, { -0.9, 1, 0.8 } } },
    [2] = { type = 1, attacked = 'Dust', damaged = 'Smoke', dead = 'Explosion', hurtPoints = { { 0, 0.6, 0.9 } } },
}
