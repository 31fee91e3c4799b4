-- Shows the pictures of players. An image whose picture still has to be downloaded is updated after the download.
local Avatars = {}

-- The player whom each image shows. The rows of a list are used again for other players. The weak keys let images be collected that no
-- longer exist.
local shown = setmetatable({}, { __mode = 'k' })

function Avatars.Show(image, player, url)
    if shown[image] == player then return end
    -- Show no picture until the player's own one is loaded. 1 stands for a picture that comes with the game, and nil removes it.
    image:UnloadIconTexture()
    image:SetCurHeadIconType(1)
    image:SetDefaultTexture(nil)
    shown[image] = player
    image:SetSaveUidPath(player)
    image:SetDownImgUrl(url)
    image:StartLoadTextureAndSet()
    if not MovrinImAvatarDownAssistantUtil.CheckHasTextureByUid(player) then image:StartDownloadImg() end
end

function Avatars.OnDownloadImgCallback(player)
    for image, shownPlayer in pairs(shown) do
        if shownPlayer == player and not IsNil(image) then image:StartLoadTextureAndSet() end
    end
end

return Avatars
