/*
 * Places a page's actions and the feedback button around the page content when the application
 * supplies the frame. On a phone, a session page moves these tools into the application's header
 * through a portal.
 */
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useSurroundings } from '#ui/page/surroundings.ts';
import { useHeaderPlace } from '#ui/page/useHeaderPlace.ts';
import { FeedbackButton } from './FeedbackButton.tsx';

interface FramedChromeProps {
  /** Shown where the frame has no header that leads back. */
  back?: ReactNode;
  actions?: ReactNode;
  sessionWorkspace: boolean;
  children: ReactNode;
}

/** Surrounds a conference page within the frame of the application. */
export function FramedChrome({ back, actions, sessionWorkspace, children }: FramedChromeProps) {
  const { inWorkspace } = useSurroundings();
  const onPhone = !useTabletOrWider();
  const fillsHeader = onPhone && sessionWorkspace;
  // While there is no header element to render into, the tools appear above the page instead, so
  // they are never lost.
  const place = useHeaderPlace('vl-conference-mobile-actions', String(fillsHeader));
  const tools = (
    <>
      {actions}
      <FeedbackButton />
    </>
  );
  // On a phone, the back button is shown only in a workspace.
  return (
    <>
      {fillsHeader && place ? (
        createPortal(tools, place)
      ) : (
        <div className="vl-conference-tools">{tools}</div>
      )}
      {back && (inWorkspace || !onPhone) && <div className="vl-conference-back">{back}</div>}
      {children}
    </>
  );
}
