/*
 * Shows an invitation to bring in friends, in one of three looks chosen by the layout of the page.
 * The title and condition are worked out once from the active referral tasks, with general texts
 * as fallbacks, and each look then picks what it has room for. Every look ends in a link to the
 * same invitation page.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { GrowthHome } from '#features/growth/home.ts';
import {
  activeReferralTasks,
  singleReferralOffer,
} from '#features/growth/invitation/invitation.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Trans } from '#i18n/Trans.tsx';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import type { GrowthCenterForm } from './growthCenterForm.ts';

/**
 * The empty `alt` marks the picture as decoration, so screen readers skip it.
 */
const GiftPicture = () => (
  <img
    src="/images/invitation/gift-body.webp"
    width={256}
    height={256}
    alt=""
    className="size-12 shrink-0"
  />
);

interface InviteLinkProps {
  size?: 'sm';
  variant?: 'primary' | 'secondary';
  className?: string;
  children: ReactNode;
}

/**
 * `look` holds everything except the children and goes to the button, while the children become
 * the text of the link.
 */
const InviteLink = ({ children, ...look }: InviteLinkProps) => (
  <Button asChild {...look}>
    <Link to={appRoutes.growthInvite}>{children}</Link>
  </Button>
);

/** Links to the page for inviting friends, and shows the reward for an invitation. */
export function InviteBar({ home, form }: { home: GrowthHome; form: GrowthCenterForm }) {
  const { t } = useTranslation();
  const { referral, level } = home;
  const tasks = activeReferralTasks(home);
  // Undefined if no single offer can be named. `xp` is then undefined too, and the texts below
  // fall back.
  const offer = singleReferralOffer(tasks);
  const xp = offer?.xp;
  // The recipient selects the text: `both` gives the key `invitation.heroReward.both`. A new
  // recipient value therefore needs a text of its own.
  const title = offer?.recipient
    ? t(`invitation.heroReward.${offer.recipient}`, { xp })
    : t('invitation.title');
  // Tries the trigger of the offer, then the description of the first task, then a general text.
  // The `||` matters, because an empty description must also lead to the general text.
  const condition = offer?.trigger
    ? t(`growthCenter.inviteCondition.${offer.trigger}`)
    : tasks[0]?.task.description || t('growthCenter.inviteUnavailable');

  if (form === 'web')
    return (
      <section aria-label={t('invitation.title')} className="vl-card grid gap-4 p-6 text-sm">
        <img
          src="/images/invitation/friends-cutout.webp"
          width={349}
          height={258}
          alt=""
          className="mx-auto w-56"
        />
        <div className="grid gap-1">
          <h3 className="text-base font-semibold">{title}</h3>
          <p className="text-muted">{condition}</p>
        </div>
        <StatList>
          <Stat
            label={t('growthCenter.invited')}
            value={t('growthCenter.invitedPeople', { count: referral.qualified_count })}
          />
          <Stat label={t('growthCenter.inviteEarned')} value={`+${referral.earned_xp}`} />
        </StatList>
        <InviteLink className="bg-[#f6c85f] text-[#2c2838] hover:bg-[#efbb45]">
          {t('growthCenter.inviteNow')}
        </InviteLink>
      </section>
    );

  // Shows what the user has reached so far, the number of friends and the XP earned, in place of
  // the condition.
  if (form === 'android')
    return (
      <section className="vl-card flex flex-wrap items-center gap-3 p-3 text-sm">
        <GiftPicture />
        <div className="min-w-0 flex-1 basis-[8rem]">
          <h3 className="font-semibold">{title}</h3>
          <p className="text-xs text-muted">
            {t('growthCenter.inviteSlimMeta', {
              count: referral.qualified_count,
              xp: referral.earned_xp,
            })}
          </p>
        </div>
        <InviteLink size="sm" variant="secondary">
          {t('growthCenter.invite')}
        </InviteLink>
      </section>
    );

  // True for an offer that doesn't go to the invitee alone. Only then does the line below speak of
  // the user's own way to the next level, such as 220 XP still to go. At the highest level there
  // is no `level.next`, so the condition is shown.
  const forBoth = offer !== undefined && offer.recipient !== 'invitee';
  return (
    <section className="vl-card flex flex-wrap items-center gap-3 p-3 text-sm">
      <GiftPicture />
      <div className="min-w-0 flex-1 basis-[8rem]">
        <h3 className="font-medium">
          {forBoth ? (
            <Trans
              i18nKey="growthCenter.inviteBar"
              values={{ xp }}
              components={{ b: <b className="font-semibold text-accent" /> }}
            />
          ) : (
            title
          )}
        </h3>
        <p className="text-xs text-muted">
          {forBoth && level.next
            ? t('growthCenter.inviteBarMeta', { xp: level.xp_to_next, level: level.next.level })
            : condition}
        </p>
      </div>
      <InviteLink size="sm">{t('growthCenter.wechatInvite')}</InviteLink>
    </section>
  );
}
