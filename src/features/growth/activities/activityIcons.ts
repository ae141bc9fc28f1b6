import {
  CalendarCheckIcon,
  CompassIcon,
  GiftIcon,
  MessageCircleQuestionIcon,
  MicIcon,
  UsersIcon,
} from '#ui/icons/icons.ts';

/** An icon for each kind of action that can complete a milestone. */
export const completionIcons = {
  check_in: CalendarCheckIcon,
  moment: MicIcon,
  ai_question: MessageCircleQuestionIcon,
  referral: UsersIcon,
  unspecified: CompassIcon,
};

export const CampaignIcon = completionIcons.unspecified;
export const BenefitIcon = GiftIcon;
