import { join } from 'node:path';
import { normalizePath, type Plugin } from 'vite';

/** Returns the id that Vite gives to a file of the project, with forward slashes on every system. */
const moduleId = (path: string): string => normalizePath(join(process.cwd(), path));

/** The boot page and the application, which every page loads first. */
const start = { entry: ['../index.html'], main: ['app/main.ts'] };
/** The record page, with the frame around it. */
const home = ['shell/frame/Layout.tsx', 'features/home/RecordPage.tsx'];
/**
 * The pages that people open first, in this order, with the calls that they make at once. A module belongs to the first
 * page of each list that imports it. Its file is named after these pages.
 */
const pageLists: Record<string, string[]>[] = [
  // For visitors.
  {
    ...start,
    login: ['features/account/signin/LoginPage.tsx'],
    site: ['features/site/InfoPage.tsx'],
    share: ['features/sharePage/SharePage.tsx', 'models/shares/calls.ts'],
    session: [
      'features/conference/session/ConferenceSessionPage.tsx',
      'models/conferences/publicCalls.ts',
    ],
    sessionTools: [
      'features/conference/session/SessionAssistant.tsx',
      'features/conference/session/SessionTools.tsx',
      'features/conference/assistant/client/calls.ts',
    ],
  },
  // For users.
  {
    ...start,
    // Comes before the frame, so that the request for the account doesn't wait for the frame's file.
    account: ['features/account/calls.ts'],
    home,
    // The calls of the frame. They have a file of their own, because the page can be used before they have loaded.
    frameCalls: [
      'features/account/capabilities/calls.ts',
      'features/assistant/chat/threads/sessionCalls.ts',
      'features/projects/calls.ts',
      'features/recorderState/activeRecordings/calls.ts',
      'models/moments/calls.ts',
    ],
    moment: [
      'features/moments/detail/MomentRoute.tsx',
      'models/moments/readingCalls.ts',
      'models/summary/capabilities/calls.ts',
      'models/transcripts/calls.ts',
    ],
    timeline: ['features/moments/timeline/TimelinePage.tsx'],
    chat: ['features/assistant/chat/ChatThreadPage.tsx'],
  },
  // For the first recording, which must not wait for files of other pages.
  { ...start, home, recorder: ['features/recording/recorderActions.ts'] },
];

/**
 * Decides which modules share a file of the build. By default the bundler makes a small file for each set of pages that
 * share a module, and a page would have to load hundreds of them.
 */
export function chunks(): Plugin {
  /** For each list of pages, the first page that imports a module. `buildEnd` fills these maps. */
  const firstPages = pageLists.map(() => new Map<string, string>());
  return {
    name: 'chunks',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          // The bundler would warn of modules that are imported both statically and dynamically.
          checks: { ineffectiveDynamicImport: false },
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              groups: [
                { name: 'react', test: /node_modules\/(react|react-dom|react-router|scheduler)\// },
                { name: 'icons', test: /node_modules\/lucide/ },
                {
                  debugName: 'pages',
                  name(id) {
                    const pages = firstPages.flatMap((pageOf) => pageOf.get(id) ?? []);
                    return pages.length > 0 ? [...new Set(pages)].join('-') : null;
                  },
                },
              ],
            },
          },
        },
      },
    }),
    buildEnd() {
      for (const [index, pages] of pageLists.entries()) {
        const pageOf = firstPages[index]!;
        const add = (id: string, page: string): void => {
          // The bundler divides the packages better, because it knows which parts of them are used.
          if (pageOf.has(id) || id.includes('/node_modules/')) return;
          pageOf.set(id, page);
          this.getModuleInfo(id)?.importedIds.forEach((imported) => add(imported, page));
        };
        for (const [page, files] of Object.entries(pages)) {
          for (const file of files) {
            const id = moduleId(`src/${file}`);
            if (!this.getModuleInfo(id)) this.error(`${file} has moved`);
            add(id, page);
          }
        }
      }
    },
    transformIndexHtml(_html, { bundle = {} }) {
      return Object.values(bundle)
        .filter(({ name }) => name === 'main' || name === 'react')
        .map(({ fileName }) => {
          const attrs = { rel: 'modulepreload', crossorigin: true, href: `/${fileName}` };
          return { tag: 'link', attrs, injectTo: 'head' };
        });
    },
  };
}
