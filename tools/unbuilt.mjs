/*
 * Lists the tracked files in `src` that contain `'#base/unbuilt.ts'`, then their count.
 */
import { spawnSync } from 'node:child_process';

const { stdout } = spawnSync('git', ['grep', '-l', "'#base/unbuilt.ts'", '--', 'src'], {
  encoding: 'utf8',
});
/**
 * The final newline leaves an empty string, which is dropped.
 */
const files = stdout.split('\n').filter(Boolean);
console.log([...files, `${files.length} modules are not built yet`].join('\n'));
