-- Plays the music behind the screens. It goes on if another screen asks for the same piece.
local Music = {}

function Music.Play(name)
    local audio, path = AudioManager.Instance, 'event:/Music/' .. name
    local player = audio.MusicPlayer
    if player then audio:SwitchMusic(path, player.Event ~= path) end
end

return Music
