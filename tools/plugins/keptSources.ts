import type { Plugin } from 'vite';

/**
 * Lets the browser cache source files during a test run. They don't change in that time, so the next test need not load
 * them again.
 */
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
