import { useParams } from 'react-router';
import {
  type ConsoleAddress,
  useConferenceBroadcastConsole,
} from './useConferenceBroadcastConsole.ts';
import { BroadcastConsoleView } from './view/BroadcastConsoleView.tsx';

const BroadcastConsole = (address: ConsoleAddress) => (
  <BroadcastConsoleView model={useConferenceBroadcastConsole(address)} />
);

/** Creates a new console for each session, so that no state of another session remains. */
export default function ConferenceBroadcastPage() {
  const { slug = '', sessionId = '' } = useParams();
  return <BroadcastConsole key={`${slug}:${sessionId}`} slug={slug} sessionId={sessionId} />;
}
