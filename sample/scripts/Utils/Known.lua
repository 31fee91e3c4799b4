-- A table whose names are all known: a misspelt one would be nil, and an error somewhere else or none at all.
return function(title, names)
    return setmetatable(names, { __index = function(_, name) error(("%s has no '%s'"):format(title, name), 2) end })
end
