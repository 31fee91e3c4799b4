-- A row of one of the tables in GameData. The client does without what isn't there, and asks for it again and again: only here a slip can be told of, once.
local missing = {}

return function(name, id)
    local row, place = require('GameData.' .. name)[id], name .. '.' .. id
    if not row and not missing[place] then
        missing[place] = true
        DebugUtil.LogE(("GameData.%s has no '%s'."):format(name, id))
    end
    return row
end
