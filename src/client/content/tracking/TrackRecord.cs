using System.Globalization;

namespace Trelm.Content;

/// <summary>The time stamps with the same tag, in chronological order.</summary>
public sealed class TrackRecord
{
    /// <summary>A message and the time at which it was recorded, in seconds since the start of the program.</summary>
    public readonly record struct TimeStampMessage(string log, float timestamp)
    {
        public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{log}:   {timestamp}");
    }

    public string tag = "";
    public Queue<TimeStampMessage> record = new();
}
