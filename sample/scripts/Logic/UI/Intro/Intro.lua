-- The film that opens the game for a new player. When it is over, or when the player skips it, the lobby opens.
local Arrival = require 'Logic.Maps.Arrival'
local Music = require 'Logic.Music'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'

local SCENE = 'Opening'
local SEEN_KEY = 'introSeen'

local Intro = Panel.Extend { SkipLabel = 'Skip' }

function Intro:OnInit()
    Panel.OnInit(self)
    self:OnClick('Skip', self.OnBack)
end

function Intro:OnOpen()
    Panel.OnOpen(self)
    if self.isShown then return end
    self.isShown = true
    LuaAssistantCommonUtil.SetServicePanelActive(false)
    KeyValueStore.Set(SEEN_KEY, 1)
    KeyValueStore.Save()
    Music.Play 'map'
    Arrival.Begin(SCENE)
end

function Intro:OnBack()
    Panels.Open 'Lobby'
    return true
end

function Intro:OnClose()
    self.isShown = false
    SceneLoadMgr.LoadStartScene()
end

return Intro
