import { parseArgs } from 'node:util';
import { isDamage, isLackOfRoom } from './core/database.ts';
import { FolderInUse } from './core/folderLock.mjs';
import { PortInUse } from './core/portCheck.ts';
import { samplePassword } from './sample/password.ts';
import { startService } from './service.ts';

// The port is a plain number and not an option, because npm and some shells don't pass options on.
const {
  values: flags,
  positionals: [port = process.env.PORT ?? '8080'],
} = parseArgs({
  allowPositionals: true,
  options: {
    data: { type: 'string', default: '.data' },
    dev: { type: 'boolean', default: false },
    scriptable: { type: 'boolean', default: false },
  },
});

const service = await startService({ ...flags, port: Number(port) }).catch(
  (failure: NodeJS.ErrnoException) => {
    if (failure instanceof FolderInUse) console.error(failure.message);
    else if (isDamage(failure))
      console.error(
        `The database in ${flags.data} is damaged. To start anew, move this folder away.`,
      );
    else if (isLackOfRoom(failure))
      console.error(`The disk is full, so the data in ${flags.data} can't be opened.`);
    else if (failure instanceof PortInUse || failure.syscall === 'listen')
      console.error(`Port ${port} is taken or reserved. Choose another: npm start 8081`);
    else console.error(failure);
    process.exit(1);
  },
);

// After Ctrl+C, this process gets the signal twice: from the terminal and from its parent process. So close the service
// only once.
let closing: Promise<void> | undefined;
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => (closing ??= service.close().then(() => process.exit(0))));
}

console.log(`
  Vorlane is at http://localhost:${service.port}
  Sign in as sam@example.com with the password ${samplePassword}
`);
