import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { browserNotice } from './tools/plugins/browserNotice.ts';
import { pageHeaders } from './tools/plugins/pageHeaders.ts';
import { plainDescriptors } from './tools/plugins/plainDescriptors.ts';
import { singleIcons } from './tools/plugins/singleIcons.ts';
import { skinSheets } from './tools/plugins/skinSheets.ts';
import { chunks } from './tools/plugins/chunks.ts';
import { textTables } from './tools/plugins/textTables.ts';
import { usedRouterParts } from './tools/plugins/usedRouterParts.ts';

export default defineConfig({
  plugins: [
    react(),
    tailwindcss(),
    textTables(),
    skinSheets(),
    browserNotice(),
    singleIcons(),
    plainDescriptors(),
    usedRouterParts(),
    chunks(),
    pageHeaders(),
  ],
  build: {
    target: ['chrome111', 'safari16.4', 'firefox128'],
    manifest: true,
    license: { fileName: 'licenses.md' },
  },
});
