import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { browserNotice } from './tools/plugins/browserNotice.ts';
import { pageHeaders } from './tools/plugins/pageHeaders.ts';
import { chunks } from './tools/plugins/chunks.ts';

export default defineConfig({
  plugins: [react(), tailwindcss(), browserNotice(), chunks(), pageHeaders()],
  build: {
    target: ['chrome111', 'safari16.4', 'firefox128'],
    manifest: true,
    license: { fileName: 'licenses.md' },
  },
});
