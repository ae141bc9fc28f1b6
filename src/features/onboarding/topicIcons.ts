import type { InterestTopic } from '#models/people/interestTopic.ts';
import {
  BookOpenIcon,
  BrainIcon,
  ClapperboardIcon,
  CpuIcon,
  DumbbellIcon,
  HeartHandshakeIcon,
  HouseIcon,
  type IconComponent,
  NewspaperIcon,
  PaletteIcon,
  PlaneIcon,
  TargetIcon,
  TrendingUpIcon,
} from '#ui/icons/icons.ts';

/** All topics, in the order in which they are offered. */
export const topicIcons: Record<InterestTopic, IconComponent> = {
  work_efficiency: TargetIcon,
  business_wealth: TrendingUpIcon,
  learning_research: BookOpenIcon,
  technology_frontier: CpuIcon,
  psychology_self: BrainIcon,
  sports_health: DumbbellIcon,
  design_creation: PaletteIcon,
  film_reading: ClapperboardIcon,
  emotion_social: HeartHandshakeIcon,
  family_companionship: HouseIcon,
  travel_life: PlaneIcon,
  society_current_affairs: NewspaperIcon,
};
