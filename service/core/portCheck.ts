import { once } from 'node:events';
import { connect } from 'node:net';

/** Another program already answers at `localhost` on the port of the service. */
export class PortInUse extends Error {}

/**
 * Throws an error if another program listens on this port of `::1`. The service listens on `127.0.0.1`, but browsers may
 * take `localhost` for either address, and would show the other program.
 */
export async function expectFreePort(port: number): Promise<void> {
  if (port === 0) return;
  const connection = connect(port, '::1');
  // Some firewalls drop connections to `::1`, and the system would wait two minutes for an answer.
  const isTaken = await once(connection, 'connect', { signal: AbortSignal.timeout(1000) }).then(
    () => true,
    () => false,
  );
  connection.destroy();
  if (isTaken) throw new PortInUse(`Port ${port} is taken`);
}
