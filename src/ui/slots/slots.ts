import type { ReactNode } from 'react';

/** The places of the interface for which a skin can provide its own component, with the props of each component. */
export interface SkinSlots {
  'record.button': { state: 'idle' | 'starting' | 'recording' };
  'record.idle.companion': { state: 'idle' | 'starting' };
  'record.processing': { size?: number };
  'player.toggle': { playing: boolean };
  /** `progress` is a number from 0 to 1. */
  'player.rail': { progress: number };
  'brand.mark': { size?: number };
  'empty.generic': { size?: number };
  'empty.chat': { size?: number };
  'empty.timeline': { size?: number };
  'empty.profile': { size?: number };
  'auth.companion': { size?: number };
  'chat.assistant.avatar': { size?: number; speaking: boolean };
  'chrome.ambience': object;
  'nav.icon': {
    item: 'record' | 'timeline' | 'chat' | 'profile';
    active: boolean;
    variant: 'sidebar' | 'mobile';
    recording: boolean;
  };
  'icon.mic': { size?: number };
  'icon.momentType': { kind: string; size?: number };
  /** `children` is the standard icon, and `tone` is a CSS class for the box around the icon. */
  'summary.icon': { kind: string; tone: string; children: ReactNode };
  'profile.attention.cloud': {
    axisName: string;
    bubbles: readonly { x: number; y: number; radius: number; fontSize: number; term: object }[];
    width: number;
    height: number;
  };
  /** `points` are the corners of the shape, in order. */
  'profile.radar.path': {
    points: readonly (readonly [x: number, y: number])[];
    kind: 'data' | 'ring';
    outermost: boolean;
  };
  'profile.radar.marker': { x: number; y: number; selected: boolean };
}

export type SkinSlotName = keyof SkinSlots;
