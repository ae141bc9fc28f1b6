import { startService } from '../service/service.ts';
import { ServiceControls } from '../service/testControls.ts';
import { withFolder } from './withFolder.ts';

export class BenchService extends ServiceControls {
  constructor(readonly address: string) {
    super();
  }

  /** Returns the address of a conference session. */
  async addressOfSession(conference: string, title: string): Promise<string> {
    const answer = await fetch(`${this.address}/api/v1/conferences/${conference}/sessions`);
    const { sessions } = (await answer.json()) as {
      sessions: { sessions: { sessionId: string; title: string }[] };
    };
    const { sessionId } = sessions.sessions.find((each) => each.title === title)!;
    return `${this.address}/meetings/${conference}/sessions/${sessionId}`;
  }
}

/**
 * Calls `measure` with a new local service, and stops the service afterwards. `seed` may add data to the sample account
 * before the service starts.
 */
export const withService = <Result>(
  measure: (service: BenchService) => Promise<Result>,
  seed?: (data: string) => void,
): Promise<Result> =>
  withFolder(async (data) => {
    if (seed) {
      // The sample account is created by the first start.
      await (await startService({ data, port: 0 })).close();
      seed(data);
    }
    const service = await startService({ data, port: 0 });
    try {
      return await measure(new BenchService(`http://localhost:${service.port}`));
    } finally {
      await service.close();
    }
  });
