import type { ComponentType } from 'react';
import {
  AlertIcon,
  CircleArrowUp,
  CloudAlert,
  Compass,
  Inbox,
  Lock,
  MicOff,
  SearchX,
  WifiOff,
} from '#ui/icons/icons.ts';
import { HourglassArt } from './HourglassArt.tsx';

/** The states that have an illustration. The demo page shows them in this order. */
export const stateArtKinds = [
  'empty',
  'load-failed',
  'offline',
  'no-results',
  'locked',
  'not-found',
  'error',
  'processing',
  'mic-permission',
  'update-required',
] as const;

export type StateArtKind = (typeof stateArtKinds)[number];
export type StateArtSize = 'sm' | 'md' | 'lg';
export type StateArtTone = 'warn' | 'danger';

export interface StateArtGlyphProps {
  size: number;
  strokeWidth: number;
  className?: string;
}

/** The icon and colour of each illustration, and the size of the icon in pixels. */
export const stateArtTables: {
  glyph: Record<StateArtKind, ComponentType<StateArtGlyphProps>>;
  tone: Partial<Record<StateArtKind, StateArtTone>>;
  pixels: Record<StateArtSize, number>;
} = {
  glyph: {
    empty: Inbox,
    'load-failed': CloudAlert,
    offline: WifiOff,
    'no-results': SearchX,
    locked: Lock,
    'not-found': Compass,
    error: AlertIcon,
    processing: HourglassArt,
    'mic-permission': MicOff,
    'update-required': CircleArrowUp,
  },
  tone: { 'load-failed': 'warn', offline: 'warn', 'mic-permission': 'warn', error: 'danger' },
  pixels: { sm: 20, md: 32, lg: 42 },
};
