-- Small meshes that are attached to figures: the index of the attachment in its mesh, and where it is attached.
return {
    -- The radio of an officer.
    [1] = { index = 0, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0.3, -0.62 } },
}
