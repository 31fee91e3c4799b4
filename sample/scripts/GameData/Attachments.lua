-- Small objects that figures carry. `mesh` is the part of the figure that carries the object, and `bone` and `at` are the place there. Each
-- part has a list of objects that it can carry, and `index` selects one of them.
return {
    -- The radio of an officer.
    [1] = { index = 0, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0.3, -0.62 } },
}
