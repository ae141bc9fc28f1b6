import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import { createServer } from 'vite';

/**
 * Serves the client from its source files, so that changes show at once. Other files of the project can't be requested.
 */
export async function serveSources(server: Server) {
  const vite = await createServer({
    server: {
      middlewareMode: true,
      hmr: { server },
      watch: { ignored: ['**/.data/**'] },
      cors: false,
      fs: { allow: ['index.html', 'locales', 'node_modules', 'schema', 'src'] },
    },
  });
  return {
    answer: (request: IncomingMessage, response: ServerResponse) =>
      vite.middlewares(request, response),
    close: () => vite.close(),
  };
}
