-- The screen for the settings: language, sound and quality. It also leads to the services around the game, such as the customer service.
-- Each choice takes effect at once.
local Events = require 'Logic.UI.Events'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Services = require 'Logic.Services'
local Session = require 'Logic.Session'
local Texts = require 'Utils.Texts'

-- The client reads these settings, too. The sound is a number with a bit for music and another one for effects. Each part of the quality
-- has a level.
local SOUND_KEY = 'LocalUserSetting'
local MUSIC_BIT = 1
local EFFECTS_BIT = 2
local ALL_SOUND = MUSIC_BIT + EFFECTS_BIT
local QUALITY_KEYS = { 'Terrain', 'Water', 'FogOfWar', 'Shadow', 'Texture', 'DynamicResolution', 'Particles', 'FPS', 'TankNormal', 'Asset' }

-- The keys of the texts for the levels of quality, from 1 on.
local QUALITY_NAMES = { 'QualityLow', 'QualityMiddle', 'QualityHigh' }
local HIGH = 3

local Settings = Panel.Extend {
    Title = 'Settings',
    LanguageTitle = 'Language',
    SoundTitle = 'Sound',
    MusicLabel = 'Music',
    EffectsLabel = 'Effects',
    QualityTitle = 'Quality',
    RestartLabel = 'Restart',
    ServicesTitle = 'Services',
    AccountLabel = 'Account',
    SupportLabel = 'Support',
    ReminderLabel = 'Reminder',
    ConsoleLabel = 'Console',
    SimulatorLabel = 'Simulator',
}

function Settings:OnInit()
    Panel.OnInit(self)
    local view = self.View
    for i, language in ipairs(Texts.languages) do
        view.LanguageNames[i].text = language.name
        Events.OnClick(view.Languages[i], function() self:ChooseLanguage(language.code) end)
    end
    for level, toggle in ipairs(view.Qualities) do
        Events.OnClick(toggle, function() self:ChooseQuality(level) end)
    end
    Events.OnClick(view.Music, function() self:ChooseSound() end)
    Events.OnClick(view.Effects, function() self:ChooseSound() end)
    self:OnClick('Account', Services.ChangeAccount)
    self:OnClick('Support', Services.AskSupport)
    self:OnClick('Reminder', Services.TryReminder)
    self:OnClick('OpenConsole', self.SwitchConsole)
    self:OnClick('Simulator', function() Panels.Open 'Simulator' end)
    self:OnClick('Restart', self.AskRestart)
    Session.Listen(self, function(what)
        if what == 'support' then self:ShowUnread() end
    end)
end

function Settings:OnOpen()
    Panel.OnOpen(self)
    local view = self.View
    for i, language in ipairs(Texts.languages) do view.Languages[i].value = language.code == Texts.Language() end
    local quality = KeyValueStore.GetInt(QUALITY_KEYS[1], HIGH)
    for level, toggle in ipairs(view.Qualities) do
        view.QualityNames[level].text = Texts.Get(QUALITY_NAMES[level])
        toggle.value = level == quality
    end
    local sound = KeyValueStore.GetInt(SOUND_KEY, ALL_SOUND)
    view.Music.value = bit.band(sound, MUSIC_BIT) ~= 0
    view.Effects.value = bit.band(sound, EFFECTS_BIT) ~= 0
    self:ShowUnread()
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(view.Developer, Session.isDeveloper)
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(view.Workbench, Session.isDeveloper)
end

function Settings:ShowUnread() self.View.SupportDot.alpha = Services.Unread() > 0 and 1 or 0 end

function Settings:ChooseLanguage(code)
    if code == Texts.Language() then return end
    Texts.Choose(code)
    Panels.Refresh()
end

function Settings:ChooseQuality(level)
    for _, key in ipairs(QUALITY_KEYS) do KeyValueStore.Set(key, level) end
    KeyValueStore.Save()
    LuaAssistantCommonUtil.ToggleQualitySetting()
end

function Settings:ChooseSound()
    local view = self.View
    local musicBit = view.Music.value and MUSIC_BIT or 0
    local effectsBit = view.Effects.value and EFFECTS_BIT or 0
    KeyValueStore.Set(SOUND_KEY, musicBit + effectsBit)
    KeyValueStore.Save()
    AudioManager.Instance:LoadConfig()
end

function Settings:SwitchConsole()
    local console = self.View.Console
    local isOpen = LuaAssistantCommonUtil.IsGameObjectActiveInHierarchy(console)
    LuaAssistantCommonUtil.TrySetGameObjectActiveState(console, not isOpen)
end

function Settings:AskRestart()
    Panels.Open('Dialog', {
        title = Texts.Get 'Restart',
        text = Texts.Get 'RestartText',
        no = Texts.Get 'Cancel',
        yes = Texts.Get 'Restart',
        onYes = LuaAssistantCommonUtil.RestartGame,
    })
end

return Settings
