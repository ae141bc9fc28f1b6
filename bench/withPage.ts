import tailwindcss from '@tailwindcss/vite';
import { build, type InlineConfig, preview } from 'vite';
import { withFolder } from './withFolder.ts';

/** Builds the page in the folder `root`, and calls `measure` with its address while the page is served. */
export const withPage = <Result>(
  root: string,
  measure: (address: string) => Promise<Result>,
): Promise<Result> =>
  withFolder(async (outDir) => {
    const page: InlineConfig = {
      root,
      envDir: process.cwd(),
      logLevel: 'error',
      plugins: [tailwindcss()],
      build: { outDir, emptyOutDir: true },
    };
    await build(page);
    const server = await preview({ ...page, preview: { port: 0 } });
    try {
      return await measure(server.resolvedUrls!.local[0]!);
    } finally {
      await server.close();
    }
  });
