import { useEffect, useState } from 'react';
import type { JoinMedia } from './mediaAttempts.ts';
import { viewerConnection } from './viewerConnection.ts';
import { idleMedia } from './mediaState.ts';

/** The connection of a component to live media. It ends with the component. */
export function useConferenceMediaConnection(join: JoinMedia) {
  const [state, setState] = useState(idleMedia);
  const [connection] = useState(() => viewerConnection(setState));
  useEffect(() => connection.disconnect, [connection]);
  return { ...state, ...connection, connect: () => connection.connect(join) };
}
