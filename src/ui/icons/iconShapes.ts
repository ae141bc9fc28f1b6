import {
  Check,
  ChevronDown,
  ChevronLeft,
  ChevronRight,
  ChevronUp,
  Circle,
  CircleCheck,
  Copy,
  Eye,
  EyeOff,
  Maximize,
  Minimize,
  Volume2,
  VolumeX,
} from 'lucide';
import type { IconNodes } from '#ui/morph/icon.ts';

/** The shapes of the icons that `MorphIcon` can animate into one another. */
export const iconShapes = {
  check: Check,
  copy: Copy,
  eye: Eye,
  eyeOff: EyeOff,
  chevronUp: ChevronUp,
  chevronDown: ChevronDown,
  chevronLeft: ChevronLeft,
  chevronRight: ChevronRight,
  circle: Circle,
  circleCheck: CircleCheck,
  volume: Volume2,
  mute: VolumeX,
  fullscreen: Maximize,
  exitFullscreen: Minimize,
} satisfies Record<string, IconNodes>;
