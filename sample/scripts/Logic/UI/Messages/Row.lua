-- One thing said.
local Row = {}
Row.__index = Row

function Row.New() return setmetatable({}, Row) end

function Row:Show(message)
    self.View.Name.text = message.name
    self.View.Text.text = message.text
end

return Row
