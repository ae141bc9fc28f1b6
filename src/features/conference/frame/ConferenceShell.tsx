import './frame.css';
import type { ReactNode } from 'react';
import { useCurrentPath } from '#routing/navigation.ts';
import { useSurroundings } from '#ui/page/surroundings.ts';
import { ConferenceBackButton } from './ConferenceBackButton.tsx';
import { FramedChrome } from './FramedChrome.tsx';
import { isSubPage } from './parentPage.ts';
import { PublicChrome } from './PublicChrome.tsx';

interface ConferenceShellProps {
  /** What the page is called, where it tells visitors itself where they are. */
  kicker?: string;
  actions?: ReactNode;
  wide?: boolean;
  /** Even wider. */
  expansive?: boolean;
  /** The page is as long as its content; else it fills the window, and its parts scroll. */
  flow?: boolean;
  /** The page of a session, which needs all the room of a phone. */
  sessionWorkspace?: boolean;
  children: ReactNode;
}

/** Surrounds every conference page, within the frame of the application and without. */
export function ConferenceShell({
  kicker,
  actions,
  wide = false,
  expansive = false,
  flow = false,
  sessionWorkspace = false,
  children,
}: ConferenceShellProps) {
  const { framed } = useSurroundings();
  const back = isSubPage(useCurrentPath()) && <ConferenceBackButton />;
  const Content = framed ? 'div' : 'main';
  const page = (
    <Content
      className="vl-conference__page"
      data-width={(expansive && 'expansive') || (wide && 'wide') || undefined}
    >
      {children}
    </Content>
  );
  return (
    <div
      className="vl-conference"
      data-framed={framed || undefined}
      data-flow={flow || undefined}
      data-session={sessionWorkspace || undefined}
    >
      {framed ? (
        <FramedChrome back={back} actions={actions} sessionWorkspace={sessionWorkspace}>
          {page}
        </FramedChrome>
      ) : (
        <PublicChrome back={back} kicker={kicker} actions={actions}>
          {page}
        </PublicChrome>
      )}
    </div>
  );
}
