namespace Trelm;

static class Program
{
    static int Main()
    {
        Console.WriteLine("Trelm");
        return 0;
    }
}
