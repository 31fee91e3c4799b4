-- The music behind the screens: it goes on from one to the next, and changes only for another piece.
local Music = {}

function Music.Play(name)
    local audio, path = AudioManager.Instance, 'event:/Music/' .. name
    local player = audio.MusicPlayer
    if player then audio:SwitchMusic(path, player.Event ~= path) end
end

return Music
