Console.WriteLine("Trelm");
