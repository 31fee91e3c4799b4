-- Returns a row of a table in GameData, or nil. The client accepts a missing row and asks for it again and again, so the mistake is
-- reported here, and only once.
local missing = {}

return function(name, id)
    local row, place = require('GameData.' .. name)[id], name .. '.' .. id
    if not row and not missing[place] then
        missing[place] = true
        DebugUtil.LogE(("GameData.%s has no '%s'."):format(name, id))
    end
    return row
end
