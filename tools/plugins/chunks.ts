import type { Plugin } from 'vite';
import { moduleId } from './moduleId.ts';

const bootPage = moduleId('index.html');
/** Reads the name of a feature from the path of a file. */
const feature = /\/src\/features\/(\w+)\//;
const upperFloors = /\/src\/(features|shell|app)\//;
const ofMarkdown =
  /\/src\/ui\/markdown\/|node_modules\/(react-markdown|remark|rehype|micromark|mdast|hast|unist|unified|vfile|property-information)/;
/** What shows a finished moment, also to strangers, and what the other pages for them are made of. */
const readingParts = [
  'features/sharePage/readShare.ts',
  'features/sharePage/viewer/SharedContent.tsx',
  'features/sharePage/SharedRecording.tsx',
  'features/summary/brief/ExecutiveBriefCard.tsx',
  'ui/page/PageSection.tsx',
];
/** What people open who may have no account. */
const visitorPages = [
  'features/sharePage/recent/RecentSharesPage.tsx',
  'features/site/DownloadPage.tsx',
  'features/site/InfoPage.tsx',
];
/** The frame of the signed-in pages, and the calls that it makes at once. */
const frameParts = [
  'app/SignedInCompanions.tsx',
  'shell/frame/Layout.tsx',
  // Whoever signs out without a network needs it.
  'transport/session/draftFiles.ts',
  'features/account/calls.ts',
  'features/account/capabilities/calls.ts',
  'features/assistant/chat/threads/sessionCalls.ts',
  'features/projects/calls.ts',
  'features/continuity/calls.ts',
  'features/recorderState/activeRecordings/calls.ts',
  'models/conferences/organizerCalls.ts',
  'models/moments/calls.ts',
];
/** What the page of a moment asks the service before it can be read. */
const readingCalls = [
  'models/moments/readingCalls.ts',
  'models/summary/capabilities/calls.ts',
  'models/transcripts/calls.ts',
];
/** What shows the words of a running conference session. */
const listenerParts = [
  'features/conference/session/ConferenceSessionPage.tsx',
  'features/broadcast/viewer/ConferenceLiveViewer.tsx',
  'models/conferences/publicCalls.ts',
];
/** What knows nothing of the product, but for what reads and writes Markdown. */
const ofKit =
  /\/src\/(base|i18n|hosts|routing)\/|\/src\/ui\/(?!markdown)|node_modules\/(?!@bufbuild)/;
/** Nearly all of them runs when they are loaded. */
const runAtOnce = new Set(['react', 'wire', 'visit', 'ground', 'frame', 'basis', 'home']);
/** The entry, and what the application runs on. */
const ofStart = /\/(index|react|rolldown-runtime)-[\w-]{8}\.js$/;
/** Shows before the rest of a shared recording has come. */
const standIn = /\/summarySkeleton\./i;
const ofMorph = /\/(ui\/morph|ui\/icons|lucide)\//;
/** Those of the skins, and one that the first recording meets, for which a file of its own would be too small. */
const commonIcons =
  /\/lucide-react\/.*\/(audio-lines|notebook-tabs|messages-square|circle-user-round|monitor-up)\./;
const ofMessages = /\/schema\/|@bufbuild/;
const ofSummaries = /\/schema\/generated\/agent\//;
const ofDatabase =
  /node_modules\/idb\/|\/src\/(base\/(database|newestTurn)|transport\/session\/textsOnDisk)\.ts/;
const ofSharePage = /\/src\/features\/sharePage\//;
const router = moduleId('node_modules/react-router/dist/production');

/**
 * Puts all that the application starts with into one file, and fetches it beside the small entry that decides whether
 * to run it. Left alone, the code would be scattered over a file for each set of pages that share a part, and a page
 * would wait for dozens of them.
 */
export function chunks(): Plugin {
  /** The boot page with its entry and its styles. */
  const entered = new Set<string>();
  /** The application up to its sign-in page. */
  const started = new Set<string>();
  /** The reading parts, the frame and the first page, each with all that it needs. */
  const read = new Set<string>();
  const framed = new Set<string>();
  const home = new Set<string>();
  const visited = new Set<string>();
  const moment = new Set<string>();
  const asked = new Set<string>();
  const heard = new Set<string>();
  return {
    name: 'chunks',
    apply: 'build',
    config: () => ({
      resolve: {
        // By its own name the package brings its checks for developers along.
        alias: [
          { find: /^react-router$/, replacement: `${router}/index.mjs` },
          { find: /^react-router\/dom$/, replacement: `${router}/dom-export.mjs` },
        ],
      },
      build: {
        chunkSizeWarningLimit: 700,
        modulePreload: {
          // A browser that fetches nothing ahead still finds each file when it needs it.
          polyfill: false,
          // Whatever comes after the entry finds these there, and need not name them for each page.
          resolveDependencies: (_file, needed, { hostId, hostType }) =>
            hostType === 'html' || ofStart.test(hostId)
              ? needed
              : needed.filter((file) => !ofStart.test(file)),
        },
        rolldownOptions: {
          // It would warn of a file that the first page fetches later, as others import it at once.
          checks: { ineffectiveDynamicImport: false },
          // What strangers see first counts as a start of its own: what it shares with others comes with the application.
          input: [
            'index.html',
            'src/app/main.ts',
            'src/features/account/signin/LoginPage.tsx',
            'src/features/sharePage/SharePage.tsx',
          ],
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              // A module goes to the first group that takes it.
              groups: [
                { name: 'entry', test: (id) => entered.has(id) },
                // Whoever visits for the first time keeps nothing yet.
                { name: 'database', test: ofDatabase },
                // Stays as it is from one version of the application to the next.
                { name: 'react', test: /node_modules\/(react|react-dom|scheduler)\// },
                { name: 'login', tags: ['$initial'], test: '/src/features/account/signin/' },
                // The application knows the address of the page without loading it.
                {
                  name: 'share',
                  tags: ['$initial'],
                  test: /\/src\/features\/sharePage\/(?!pages)/,
                },
                { name: 'main', tags: ['$initial'], test: (id) => started.has(id) },
                // The sign-in page moves an icon, and needs nothing else of what is common, nor does a skin that dresses it.
                { name: 'morph', test: (id) => ofMorph.test(id) || commonIcons.test(id) },
                // Visitors need little of what the application is made of, and some of them no messages.
                { name: 'wire', test: (id) => visited.has(id) && ofMessages.test(id) },
                {
                  name: 'visit',
                  test: (id) =>
                    standIn.test(id) || (visited.has(id) && (framed.has(id) || home.has(id))),
                },
                // Whoever listens to a session needs little of what other visitors, readers and users do.
                { name: 'foyer', test: (id) => heard.has(id) && visited.has(id) },
                { name: 'site', minShareCount: 2, test: (id) => visited.has(id) },
                // What strangers read by, and what a signed-in user meets first: each loads just what it needs.
                {
                  name: 'basis',
                  test: (id) => read.has(id) && (framed.has(id) || home.has(id)),
                },
                {
                  name: 'hall',
                  test: (id) => heard.has(id) && (framed.has(id) || home.has(id)),
                },
                { name: 'words', test: (id) => heard.has(id) && read.has(id) },
                // Pages without the frame use what it is made of.
                {
                  name: 'ground',
                  test: (id) => (framed.has(id) || home.has(id)) && !upperFloors.test(id),
                },
                { name: 'frame', test: (id) => framed.has(id) },
                { name: 'home', test: (id) => home.has(id) },
                { name: 'session', minShareCount: 2, test: (id) => heard.has(id) },
                // The messages of summaries apart: others that a start needs lean on some of them.
                { name: 'documents', test: (id) => read.has(id) && ofSummaries.test(id) },
                {
                  name: 'answers',
                  test: (id) => !read.has(id) && (asked.has(id) || ofSummaries.test(id)),
                },
                // Pages that read no summary use these parts, too.
                { name: 'markdown', test: ofMarkdown },
                { name: 'tools', test: (id) => read.has(id) && !upperFloors.test(id) },
                { name: 'reading', test: (id) => read.has(id) && !ofSharePage.test(id) },
                // Few pages write Markdown, and some read it.
                {
                  name: 'editor',
                  test: /@tiptap|prosemirror|linkifyjs|\/(marked|fast-equals|rope-sequence|w3c-keyname)\//,
                },
                { name: 'motion', test: /node_modules\/(framer-motion|motion-\w+)\// },
                // Few pages change pictures, or read the list of a conference's guests.
                {
                  name: 'pictures',
                  test: /\/ui\/image\/(avatarImage|ImageCropper)\.|\/(image-size|react-easy-crop|normalize-wheel)\//,
                },
                { name: 'yaml', test: /node_modules\/yaml\/|\/features\/conference\/guests\// },
                { name: 'kit', minShareCount: 5, test: ofKit },
                // A file costs a page more than a few lines that it does not need.
                { name: 'common', minShareCount: 5, test: (id) => moment.has(id) },
                { name: 'messages', minShareCount: 5, test: ofMessages },
                { name: 'models', minShareCount: 5, test: /\/src\/(models|transport)\// },
                // The features stand in one order, so that none of these files needs one that needs it.
                { name: (id) => feature.exec(id)?.[1], debugName: 'features', minShareCount: 5 },
                // The small parts that the page of a moment shares with few others.
                { name: 'moment', minShareCount: 2, test: (id) => moment.has(id) },
              ],
            },
          },
        },
      },
    }),
    buildEnd() {
      const take = (id: string, taken: Set<string>): void => {
        if (taken.has(id)) return;
        taken.add(id);
        this.getModuleInfo(id)?.importedIds.forEach((imported) => take(imported, taken));
      };
      take(bootPage, entered);
      const begin = (part: string, taken: Set<string>): void => {
        const id = moduleId(`src/${part}`);
        if (!this.getModuleInfo(id)) this.error(`${part} has moved`);
        take(id, taken);
      };
      begin('app/main.ts', started);
      begin('features/account/signin/LoginPage.tsx', started);
      for (const part of readingParts) begin(part, read);
      for (const part of frameParts) begin(part, framed);
      begin('features/home/RecordPage.tsx', home);
      for (const part of visitorPages) begin(part, visited);
      begin('features/moments/detail/MomentRoute.tsx', moment);
      for (const part of readingCalls) begin(part, asked);
      for (const part of listenerParts) begin(part, heard);
    },
    generateBundle: {
      order: 'post',
      handler(_options, bundle) {
        // Nearly all that a start loads runs at once: compiled while it arrives, it leaves the interface thread free.
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk' && (file.isEntry || runAtOnce.has(file.name)))
            file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
        }
      },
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
