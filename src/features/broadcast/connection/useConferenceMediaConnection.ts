import { useEffect, useState } from 'react';
import type { ConferenceMediaAccessRecord } from '#records/conferences/mediaAccess.ts';
import { idleMedia, mediaConnection } from './mediaConnection.ts';

/** The connection of a component to live media. It ends with the component. */
export function useConferenceMediaConnection(join: () => Promise<ConferenceMediaAccessRecord>) {
  const [state, setState] = useState(idleMedia);
  const [connection] = useState(() => mediaConnection(join, setState));
  useEffect(() => connection.disconnect, [connection]);
  return { ...state, ...connection };
}
