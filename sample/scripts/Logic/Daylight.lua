-- Computes the light of the sun and the sky at any hour and in any weather, from the values that designers have tuned.
local Day = require 'GameData.Daynight'
local Weather = require 'GameData.Weather'

local HOURS = 24
local QUARTER = 6

-- Indices of noon, dusk, night and dawn in the lists of GameData/Daynight.
local NOON = 1
local DUSK = 2
local NIGHT = 3
local DAWN = 4

-- For each quarter of the day from midnight on: the two times between which the light changes.
local QUARTERS = { { NIGHT, DAWN }, { DAWN, NOON }, { NOON, DUSK }, { DUSK, NIGHT } }

local Daylight = {}

-- Returns the hue, saturation and value of a colour, each from 0 to 1. The colour circle has six sectors, which begin at red, yellow,
-- green, cyan, blue and magenta.
local function toHsv(color)
    local r, g, b = color[1], color[2], color[3]
    local greatest = math.max(r, g, b)
    local smallest = math.min(r, g, b)
    local range = greatest - smallest
    if range == 0 then return 0, 0, greatest end
    local sector
    if greatest == r then
        sector = (g - b) / range
    elseif greatest == g then
        sector = 2 + (b - r) / range
    else
        sector = 4 + (r - g) / range
    end
    return sector / 6 % 1, range / greatest, greatest
end

-- Returns red, green and blue. The colour circle has six sectors, which begin at red (0), yellow (1), green (2), cyan (3), blue (4) and
-- magenta (5). Red begins to fall at yellow, green at cyan, and blue at magenta.
local function fromHsv(hue, saturation, value)
    -- Returns the value of the channel that begins to fall at a sector. It falls during this sector, is at its lowest during the next two,
    -- rises during the fourth, and has its full value during the last two.
    local function channel(fallsAt)
        local sectorsSinceFall = (6 - fallsAt + hue * 6) % 6
        local loss = math.max(0, math.min(sectorsSinceFall, 4 - sectorsSinceFall, 1))
        return value - value * saturation * loss
    end
    return channel(1), channel(3), channel(5)
end

local function blend(from, to, share) return from + (to - from) * share end

-- Returns a colour of the weather at a time of day. The given colour is that at noon, and "scale" names the factors for its hue, saturation
-- and value in GameData/Daynight. The time of day is between two times such as DUSK and NIGHT ("from" and "to"). "share" tells how much of
-- the time between them is over, from 0 to 1.
local function colorAt(color, scale, from, to, share)
    local hue, saturation, value = toHsv(color)
    local hueFactors, saturationFactors, valueFactors = Day[scale .. 'H'], Day[scale .. 'S'], Day[scale .. 'V']
    local function colorAtIndex(i)
        return fromHsv(hue * hueFactors[i], math.min(1, saturation * saturationFactors[i]), value * valueFactors[i])
    end
    local r1, g1, b1 = colorAtIndex(from)
    local r2, g2, b2 = colorAtIndex(to)
    return blend(r1, r2, share), blend(g1, g2, share), blend(b1, b2, share)
end

-- Returns the direction of the sun in degrees, from a smooth curve through the values of GameData/Daynight.
local function headingAt(hour)
    local times, values = Day.dirLightRotYTime, Day.dirLightRotYValue
    -- The slopes of the curve before and after each of its points.
    local slopesBefore, slopesAfter = Day.dirLightRotYIntan, Day.dirLightRotYOuttan
    local i = 1
    while i < #times - 1 and times[i + 1] <= hour do i = i + 1 end
    local span = times[i + 1] - times[i]
    -- The factors of the values and slopes are those of a cubic Hermite curve.
    local t = (hour - times[i]) / span
    local t2, t3 = t * t, t * t * t
    return (2 * t3 - 3 * t2 + 1) * values[i]
        + (t3 - 2 * t2 + t) * span * slopesAfter[i]
        + (3 * t2 - 2 * t3) * values[i + 1]
        + (t3 - t2) * span * slopesBefore[i + 1]
end

-- Returns how much of the time between two hours is over, from 0 to 1.
local function shareOver(hour, from, to)
    if hour < from then return 0 end
    if hour >= to then return 1 end
    return (hour - from) / (to - from)
end

-- Returns a list of numbers: direction and strength of the sun, strength of the shadows, and then red, green and blue of the sun, the sky,
-- the horizon and the ground.
function Daylight.At(hour, weather)
    hour = hour % HOURS
    local row = Weather[weather]
    local quarter = QUARTERS[math.floor(hour / QUARTER) + 1]
    local from, to = quarter[1], quarter[2]
    local share = hour % QUARTER / QUARTER
    local result = {
        headingAt(hour),
        row.intensity * blend(Day.scaleIntensity[from], Day.scaleIntensity[to], share),
        Day.shadowStrength * shareOver(hour, Day.fadeInStart, Day.fadeInEnd) * (1 - shareOver(hour, Day.fadeOutStart, Day.fadeOutEnd)),
    }
    local colors = {
        { row.color, 'scaleDirColor' },
        { row.sky, 'scaleEnvSkyColor' },
        { row.equator, 'scaleEnvEquatorColor' },
        { row.ground, 'scaleEnvGroundColor' },
    }
    for i, color in ipairs(colors) do
        result[i * 3 + 1], result[i * 3 + 2], result[i * 3 + 3] = colorAt(color[1], color[2], from, to, share)
    end
    return result
end

return Daylight
