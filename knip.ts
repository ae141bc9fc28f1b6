import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { KnipConfig } from 'knip';

/** Calls of the service that this client doesn't use yet. */
const callsWithoutCaller = [
  'applyProfileFeedback',
  'confirmReferralAppDownload',
  'createConference',
  'getHotword',
  'getMyActivity',
  'getProjectUsage',
  'getThemeSettings',
  'getWeeklyInsights',
  'phoneCodeLogin',
  'restoreProfileChatArtifactVersion',
  'setConnectorCustomApp',
  'submitWeeklyInsightFeedback',
  'updateProfileSettings',
];

const sources = ['src', 'journeys']
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file)),
  )
  .filter((file) => /\.tsx?$/.test(file))
  .map((file) => readFileSync(file, 'utf8'))
  .join('\n');
const members = new Set([...(sources.match(/(?<=\.)[a-z]\w+/g) ?? []), ...callsWithoutCaller]);

/**
 * Replaces a dynamic import of API calls by an import of the calls that the code really uses. Otherwise all calls of
 * the module would count as used.
 */
function nameCalls(text: string, path: string): string {
  if (!/^(export )?const \w+ = lazyApi\(/m.test(text)) return text;
  const imports: string[] = [];
  const rest = text.replace(/import\('(\.[^']+|#[^']+)'\)/g, (_, address: string) => {
    const file = address.startsWith('#')
      ? join('src', address.slice(1))
      : join(dirname(path), address);
    const exported = readFileSync(file, 'utf8').match(/(?<=^export )[^(=]+/gm) ?? [];
    const made = exported
      .flatMap((words) => words.match(/\w+/g)!)
      .filter((name) => members.has(name));
    imports.push(`import { ${made.join(', ')} } from '${address}';`);
    return 'undefined';
  });
  return [...imports, rest].join('\n');
}

export default {
  entry: [
    'src/app/entry.ts',
    'service/main.ts',
    'tools/{commands,generators}/*.mjs',
    'tools/plugins/testServiceHost.ts',
    'journeys/**/*.journey.ts',
    'bench/main.ts',
    'bench/pages/main.ts',
  ],
  project: ['{src,service,schema,journeys,bench,tools}/**/*.{ts,tsx,mjs}'],
  compilers: { ts: nameCalls },
  ignoreExportsUsedInFile: true,
  ignoreIssues: {
    'src/ui/styles/palettes/*Plugin.ts': ['exports'],
  },
  ignoreBinaries: ['apt-get', 'firefox-esr', 'pacat', 'pactl', 'pulseaudio'],
  ignoreDependencies: ['@bufbuild/buf', 'tailwindcss'],
  rules: { types: 'off', enumMembers: 'off', duplicates: 'off' },
} satisfies KnipConfig;
