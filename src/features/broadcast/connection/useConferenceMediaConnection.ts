import { useEffect, useState } from 'react';
import type { JoinMedia } from './mediaAttempts.ts';
import { idleMedia } from './mediaState.ts';
import { viewerConnection } from './viewerConnection.ts';

/** Connects a viewer to the live media of a session. Disconnects when the component unmounts. */
export function useConferenceMediaConnection(join: JoinMedia) {
  const [state, setState] = useState(idleMedia);
  const [connection] = useState(() => viewerConnection(setState));
  useEffect(() => connection.disconnect, [connection]);
  return { ...state, ...connection, connect: () => connection.connect(join) };
}
