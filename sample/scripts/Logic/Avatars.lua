-- The players' pictures: who shows one is told when it has arrived.
local Avatars = {}

-- The player whom each image shows; rows of lists show one after another.
local shown = setmetatable({}, { __mode = 'k' })

function Avatars.Show(image, player, url)
    if shown[image] == player then return end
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
    for image, each in pairs(shown) do
        if each == player and not IsNil(image) then image:StartLoadTextureAndSet() end
    end
end

return Avatars
