using System.Globalization;

namespace Trelm.Content;

/// <summary>The time stamps of one tag in the order of their arrival.</summary>
public sealed class TrackRecord
{
    /// <summary>A text and the real time since the start at which it was noted.</summary>
    public readonly record struct TimeStampMessage(string log, float timestamp)
    {
        public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{log}:   {timestamp}");
    }

    public string tag = "";
    public Queue<TimeStampMessage> record = new();
}
