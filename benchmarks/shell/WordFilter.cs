using Trelm.Shell;

namespace Trelm.Benchmarks;

/// <summary>
/// Measures the search for 20,000 forbidden words in a hundred lines of chat. The baseline searches for each word on its own.
/// </summary>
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

    /// <summary>Makes a random word. Most words are Latin and some are Chinese, as in the game's chat.</summary>
    static string Letters(Random random, int least, int most)
    {
        var first = random.Next(4) == 0 ? '\u4E00' : 'a';
        return string.Create(random.Next(least, most), (random, first), static (text, made) =>
        {
            foreach (ref var letter in text) letter = (char)(made.first + made.random.Next(made.first == 'a' ? 26 : 2000));
        });
    }
}
