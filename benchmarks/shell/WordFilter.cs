using Trelm.Shell;

namespace Trelm.Benchmarks;

/// <summary>Chat against 20,000 forbidden words, and a plain search for each of them. Both look at a hundred lines of chat.</summary>
public class WordFilter
{
    const int Texts = 100;

    readonly SensitiveHashWordNode filter = new();
    readonly string[] words = new string[20_000], texts = new string[Texts];

    [GlobalSetup]
    public void Write()
    {
        var random = new Random(1);
        for (var i = 0; i < words.Length; i++) words[i] = Letters(random, 4, 10);
        for (var i = 0; i < texts.Length; i++) texts[i] = string.Join(' ', Enumerable.Range(0, 10).Select(_ => Letters(random, 2, 9)));
        filter.AddLines(string.Join('\n', words));
    }

    [Benchmark(Baseline = true, OperationsPerInvoke = Texts)]
    public int PlainSearch()
    {
        var found = 0;
        foreach (var text in texts)
            if (Array.Exists(words, word => text.Contains(word, StringComparison.OrdinalIgnoreCase))) found++;
        return found;
    }

    [Benchmark(OperationsPerInvoke = Texts)]
    public int Filter()
    {
        var found = 0;
        foreach (var text in texts)
            if (filter.IsIn(text)) found++;
        return found;
    }

    /// <summary>Mostly Latin, some Chinese, as in the game's chat.</summary>
    static string Letters(Random random, int least, int most)
    {
        var first = random.Next(4) == 0 ? '\u4E00' : 'a';
        return string.Create(random.Next(least, most), (random, first), static (text, made) =>
        {
            foreach (ref var letter in text) letter = (char)(made.first + made.random.Next(made.first == 'a' ? 26 : 2000));
        });
    }
}
