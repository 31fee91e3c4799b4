-- Small meshes that hang on figures: which of a mesh's attachments it is, and where it hangs.
return {
    -- an officer's radio
    [1] = { index = 0, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0.3, -0.62 } },
}
