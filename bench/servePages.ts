import tailwindcss from '@tailwindcss/vite';
import { build, type InlineConfig, preview } from 'vite';

/** Builds the small pages in `bench/pages` into a folder, and serves them. */
export async function servePages(outDir: string) {
  const settings: InlineConfig = {
    root: 'bench/pages',
    envDir: process.cwd(),
    logLevel: 'error',
    plugins: [tailwindcss()],
    build: { outDir, emptyOutDir: true },
  };
  await build(settings);
  const server = await preview({ ...settings, preview: { port: 0 } });
  return { address: server.resolvedUrls!.local[0]!, close: () => server.close() };
}
