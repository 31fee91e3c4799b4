-- Small meshes that hang on figures: which of a mesh's attachments it is, and where it hangs.
return {
    -- a rifleman's pack
    [1] = { index = 0, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0.1, -0.2 } },
}
