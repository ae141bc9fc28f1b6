import { useParams } from 'react-router';
import {
  type ConsoleAddress,
  useConferenceBroadcastConsole,
} from './useConferenceBroadcastConsole.ts';
import { BroadcastConsoleView } from './view/BroadcastConsoleView.tsx';

const BroadcastConsole = (address: ConsoleAddress) => (
  <BroadcastConsoleView model={useConferenceBroadcastConsole(address)} />
);

/** Each session has a console of its own, on which nothing is left of another one. */
export default function ConferenceBroadcastPage() {
  const { slug = '', sessionId = '' } = useParams();
  return <BroadcastConsole key={`${slug}:${sessionId}`} slug={slug} sessionId={sessionId} />;
}
