using System.Globalization;

namespace Trelm.Sample.Tour;

/// <summary>Runs the steps that a scene lists for the tour. Each step is a line with a command and its arguments.</summary>
sealed class TourSteps(TourCamera camera, TourFaults faults)
{
    /// <summary>Seconds of real time after which an object that does not appear counts as missing.</summary>
    const double Patience = 60.0;

    /// <summary>Runs one step. A line that is no valid step is logged as an error, and the tour continues with the next one.</summary>
    public IEnumerator<Wait> Run(string line)
    {
        yield return Wait.For(Routine.Start(Read(line)));
    }

    /// <summary>Returns the routine of a step. Points are fractions of the screen, and objects are given by their name or path.</summary>
    IEnumerator<Wait> Read(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return words switch
        {
            ["wait", var seconds] => Pause(Number(seconds)),
            ["shot", var name] => Shoot(name),
            ["size", var width, var height] => Resize(WholeNumber(width), WholeNumber(height)),
            ["tap", var x, var y, "until", var name] => TapUntil(Point(x, y), name),
            ["tap", var x, var y] when char.IsAsciiDigit(x[0]) => TourHand.Tap(Point(x, y)),
            ["tap", ..] => Tap(Rest(line)),
            ["drag", var fromX, var fromY, var toX, var toY] => TourHand.Drag((Point(fromX, fromY), Point(toX, toY))),
            ["pinch", var x, var y, var from, var to] => Pinch(Point(x, y), Number(from), Number(to)),
            ["key", var name] => TourHand.Press(Enum.Parse<Key>(name, ignoreCase: true)),
            ["type", ..] => Type(Rest(line)),
            ["until", ..] => WaitUntil(Rest(line), exists: true),
            ["gone", ..] => WaitUntil(Rest(line), exists: false),
            ["network", var kind] => Connect(Enum.Parse<NetworkReachability>(kind, ignoreCase: true)),
            ["expect", ..] => Expect(Rest(line)),
            _ => throw new FormatException($"The tour has no step '{line}'."),
        };
    }

    static IEnumerator<Wait> Pause(float seconds)
    {
        yield return Wait.Seconds(seconds);
    }

    static IEnumerator<Wait> Resize(int width, int height)
    {
        Window.Main?.Resize(width, height);
        yield return Wait.Frame;
    }

    /// <summary>Takes a screenshot of the next frame.</summary>
    IEnumerator<Wait> Shoot(string name)
    {
        // Without a window, most frames are not drawn. Make sure that this one is.
        Graphics.IsWatched = true;
        yield return Wait.EndOfFrame;
        camera.Shoot(name);
    }

    /// <summary>Waits until an object exists, and taps it where a camera shows it.</summary>
    IEnumerator<Wait> Tap(string path)
    {
        yield return Wait.For(Routine.Start(WaitUntil(path, exists: true)));
        if (Scenes.FindObject(path) is not { } target) yield break;
        if (TourHand.Find(target) is { } point) yield return Wait.For(Routine.Start(TourHand.Tap(point)));
        else faults.Add($"no camera shows '{path}'");
    }

    /// <summary>
    /// Taps a point until an object appears. One tap may not be enough, because the button may still be moving to that point.
    /// </summary>
    IEnumerator<Wait> TapUntil(Vector2 point, string path)
    {
        var end = Clock.PreciseRealTime + Patience;
        while (Scenes.FindObject(path) == null && Clock.PreciseRealTime < end)
        {
            yield return Wait.For(Routine.Start(TourHand.Tap(point)));
            yield return Wait.Seconds(0.5f);
        }
        // If the object exists now, this ends at once. Otherwise it waits once more, and then reports the missing object as a fault.
        yield return Wait.For(Routine.Start(WaitUntil(path, exists: true)));
    }

    /// <summary>Types a text into the field with the keyboard focus.</summary>
    static IEnumerator<Wait> Type(string text)
    {
        Input.Feed(InputEvent.Text(text));
        yield return Wait.Seconds(0.1f);
    }

    /// <summary>Waits until an object exists, or until it no longer exists. Reports a fault when that takes too long.</summary>
    IEnumerator<Wait> WaitUntil(string path, bool exists)
    {
        var end = Clock.PreciseRealTime + Patience;
        yield return Wait.Until(() => IsAsWanted() || Clock.PreciseRealTime > end);
        if (IsAsWanted()) yield break;
        if (exists) faults.Add($"'{path}' did not appear within {Patience} s. Other objects are {NamesBeside(path)}");
        else faults.Add($"'{path}' did not disappear within {Patience} s");

        bool IsAsWanted() => Scenes.FindObject(path) != null == exists;
    }

    /// <summary>Makes the game believe that the device has this kind of network connection.</summary>
    static IEnumerator<Wait> Connect(NetworkReachability kind)
    {
        Network.SimulatedReachability = kind;
        yield break;
    }

    /// <summary>Allows one error that contains a text.</summary>
    IEnumerator<Wait> Expect(string text)
    {
        faults.Expect(text);
        yield break;
    }

    /// <summary>Moves two fingers on a horizontal line, from one distance between them to another.</summary>
    static IEnumerator<Wait> Pinch(Vector2 center, float fromDistance, float toDistance)
    {
        Vector2 from = new(fromDistance * 0.5f, 0f);
        Vector2 to = new(toDistance * 0.5f, 0f);
        return TourHand.Drag((center - from, center - to), (center + from, center + to));
    }

    /// <summary>
    /// Lists the objects that exist beside a missing one: the children of its parent, or all objects when the parent is missing too.
    /// </summary>
    static string NamesBeside(string path)
    {
        var parent = path.Contains('/') ? Scenes.FindObject(path.AsSpan(0, path.LastIndexOf('/'))) : null;
        var candidates = parent?.Transform.Children ?? Scenes.FindAll<Transform>();
        return string.Join(", ", candidates.Select(static candidate => candidate.Object.Name).Distinct());
    }

    /// <summary>Returns everything after the command of a line.</summary>
    static string Rest(string line) => line[line.IndexOf(' ')..].Trim();
    static Vector2 Point(string x, string y) => new(Number(x), Number(y));
    static int WholeNumber(string word) => int.Parse(word, CultureInfo.InvariantCulture);
    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
}
