import { build, type PluginOption, preview } from 'vite';

/** Builds the page in a folder beside this file and serves it. */
export async function servePage(root: string, outDir: string, plugins: PluginOption[] = []) {
  const page = {
    root,
    envDir: process.cwd(),
    logLevel: 'error',
    plugins,
    build: { outDir, emptyOutDir: true },
  } as const;
  await build(page);
  const server = await preview({ ...page, preview: { port: 0 } });
  return { address: server.resolvedUrls!.local[0]!, close: () => server.close() };
}
