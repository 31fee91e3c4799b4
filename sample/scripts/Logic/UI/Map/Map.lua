-- The island: the client moves the camera, this screen brings its scene and leads back.
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'

local SCENE = 'Isle'

local Map = Panel.Extend {}

function Map:OnInit()
    Panel.OnInit(self)
    self:OnClick('Back', self.OnBack)
end

function Map:OnOpen()
    Panel.OnOpen(self)
    SceneLoadMgr.LoadMapScene(SCENE)
end

function Map:OnBack()
    SceneLoadMgr.LoadStartScene()
    Panels.Open 'Lobby'
    return true
end

return Map
