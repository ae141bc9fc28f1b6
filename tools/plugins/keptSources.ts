import type { Plugin } from 'vite';

/** Sources stay as they are during a run: a browser that has fetched one need not ask for it again in the next test. */
export function keptSources(): Plugin {
  return {
    name: 'kept-sources',
    enforce: 'pre',
    configureServer({ config, middlewares }) {
      if (config.server.watch !== null) return;
      middlewares.use((request, response, next) => {
        if (request.headers['sec-fetch-dest'] !== 'script') return next();
        const setHeader = response.setHeader.bind(response);
        response.setHeader = (name, value) =>
          setHeader(name, name === 'Cache-Control' ? 'max-age=3600' : value);
        next();
      });
    },
  };
}
