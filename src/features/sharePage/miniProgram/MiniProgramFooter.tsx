/*
 * Offers one link for sharing in two ways, through the menu of the mini program and through the
 * visible buttons, and records it as recently opened. Both ways use the same `card`, and both are
 * left out if the token is malformed.
 */
import { useEffect } from 'react';
import { t } from '#i18n/texts.ts';
import type { SharedMoment } from '#models/shares/shareMappers.ts';
import { appRoutes } from '#routing/paths.ts';
import { addRecentShare, isShareToken } from '../recent/recentShares.ts';
import { MiniProgramShareActions } from './MiniProgramShareActions.tsx';
import { useMiniProgramShare } from './useMiniProgramShare.ts';

interface MiniProgramFooterProps {
  token: string;
  moment: SharedMoment;
}

/** Shows buttons to share the moment within WeChat, and adds the link to the list of recently opened links. */
export function MiniProgramFooter({ token, moment: { title, type } }: MiniProgramFooterProps) {
  const isWellFormed = isShareToken(token);
  const card = { title, path: appRoutes.share(token) };
  // The hook has to run on every render, so a malformed token is expressed by passing no card.
  useMiniProgramShare(isWellFormed ? card : undefined);
  // Runs again when the title or type changes, which updates the stored entry and its time.
  useEffect(() => {
    const typeLabel = t(`moment.type.${type}`);
    addRecentShare({ token, title, typeLabel, openedAt: Date.now() });
  }, [token, title, type]);
  return isWellFormed && <MiniProgramShareActions card={card} />;
}
