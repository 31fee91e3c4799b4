-- The plate with the name and the level of a village.
local Class = require 'Utils.Class'

local NOBODY_COLOUR = Color.New(0.847, 0.824, 0.745)

local Name = Class()

function Name:OnInit() HeadBarUpdateManager.Instance:KeepClear(self.View.Back) end

function Name:Show(village)
    local view = self.View
    view.Name.text = village.name
    view.Level.text = tostring(village.level)
    view.Side.color = village.owner and village.owner.paint or NOBODY_COLOUR
end

return Name
