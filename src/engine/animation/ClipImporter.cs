using System.Text.Json;

namespace Trelm.Engine;

/// <summary>
/// Reads animation clips that were written by hand, as JSON:
/// {"wrap": "Loop", "tracks": {"Icon/Glow": {"rotation": [[0, 0, 0, 0], [1, 0, 0, 90]], "TexturePicture.alpha": [[0, 0], [1, 1]]}},
/// "events": [[0.5, "PlayOneShot", "event:/UI/click"]]}.
/// Each key of a track is a list of its time and the numbers of the member.
/// </summary>
sealed class ClipImporter : IImporter
{
    public string Kind => "clip";
    public IReadOnlyList<string> Extensions => [".anim"];

    /// <summary>Parses the JSON, and returns the function that makes the clip from it on the main thread.</summary>
    public Func<EngineObject?> Read(AssetFile file)
    {
        var root = file.Json;
        return () =>
        {
            var clip = new AnimationClip { Name = file.Name };
            foreach (var part in root.EnumerateObject())
            {
                switch (part.Name)
                {
                    case "length": clip.Length = file.Read<float>(part.Value); break;
                    case "frameRate": clip.FrameRate = file.Read<float>(part.Value); break;
                    case "wrap": clip.Wrap = file.Read<WrapMode>(part.Value); break;
                    case "tracks": ReadTracks(file, part.Value, clip.Tracks); break;
                    case "events":
                        foreach (var call in part.Value.EnumerateArray()) clip.Events.Add(ReadEvent(file, call));
                        clip.Events.Sort(static (a, b) => a.Time.CompareTo(b.Time));
                        break;
                    default: throw file.Fault(part.Value, $"a clip has length, frameRate, wrap, tracks and events, not '{part.Name}'");
                }
            }
            // Without a length in the file, the clip ends with its last key or event.
            if (clip.Length == 0f) clip.Length = FindEnd(clip);
            return clip;
        };
    }

    /// <summary>Returns the time of the last key or event of a clip.</summary>
    static float FindEnd(AnimationClip clip)
    {
        var curveEnds = clip.Tracks.SelectMany(track => track.Curves).Select(curve => curve.Duration);
        var eventTimes = clip.Events.Select(clipEvent => clipEvent.Time);
        return curveEnds.Concat(eventTimes).DefaultIfEmpty().Max();
    }

    /// <summary>Reads the animated members of all objects. The object with the path "." is the animated object itself.</summary>
    static void ReadTracks(AssetFile file, JsonElement value, List<ClipTrack> tracks)
    {
        foreach (var animatedObject in value.EnumerateObject())
        {
            var path = animatedObject.Name == "." ? "" : animatedObject.Name;
            foreach (var member in animatedObject.Value.EnumerateObject())
                tracks.Add(new() { Path = path, Member = member.Name, Curves = ReadCurves(file, member.Value) });
        }
    }

    /// <summary>Reads the keys of a member, and returns one curve for each number of the member.</summary>
    static Curve[] ReadCurves(AssetFile file, JsonElement value)
    {
        var keys = file.Read<float[][]>(value)!;
        var curveCount = keys.Length == 0 ? 0 : keys[0].Length - 1;
        if (curveCount is < 1 or > 4 || Array.Exists(keys, key => key.Length != curveCount + 1))
            throw file.Fault(value, "each key is a list of its time and one to four numbers, and all keys have the same length");
        var curves = new Curve[curveCount];
        for (var i = 0; i < curveCount; i++) curves[i] = Curve.Straight([.. keys.Select(key => (key[0], key[i + 1]))]);
        return curves;
    }

    /// <summary>Reads an event: a list of its time, the name of the method, and optionally an argument.</summary>
    static ClipEvent ReadEvent(AssetFile file, JsonElement call)
    {
        if (call.ValueKind != JsonValueKind.Array || call.GetArrayLength() is not (2 or 3))
            throw file.Fault(call, "an event is [time, \"Method\"] or [time, \"Method\", argument]");
        return new()
        {
            Time = file.Read<float>(call[0]),
            Method = file.Read<string>(call[1])!,
            Argument = call.GetArrayLength() == 3 ? call[2].ToString() : null,
        };
    }
}
