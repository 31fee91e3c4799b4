-- Plays the music behind the screens. It goes on if another screen asks for the same piece.
local Music = {}

function Music.Play(name)
    local audio = AudioManager.Instance
    local path = 'event:/Music/' .. name
    local player = audio.MusicPlayer
    if not player then return end
    local isOtherPiece = player.Event ~= path
    audio:SwitchMusic(path, isOtherPiece)
end

return Music
