/*
 * Spreads a small set of basic colours over the many design tokens that components read. Several
 * tokens share one colour, and a few are shades of the accent. A partial look gives only the
 * tokens that its colours determine, so a palette layered over another leaves the remaining tokens
 * untouched.
 */
import type { TokenValues } from './defaultSkin.ts';
import { shade } from './shades.ts';

/** The basic colours of a light or dark appearance. The other design tokens are derived from them. */
export interface Look {
  /**
   * Like the other colours, three channels from 0 to 255 with spaces between them, such as '224
   * 224 193'. `shade` and `mix` split the string at the spaces.
   */
  bg: string;
  panel: string;
  surface: string;
  raised: string;
  ink: string;
  muted: string;
  faint: string;
  line: string;
  lineStrong: string;
  accent: string;
  accentDark: string;
  accentHover: string;
  accentSoft: string;
  onAccent: string;
  danger: string;
  /**
   * Has to be dark enough for white text, also in a dark look. The palette test requires a
   * contrast of 4.5.
   */
  dangerFill: string;
  warn: string;
  success: string;
  blue: string;
  plum: string;
  pink: string;
  shadow: string;
}

/**
 * Without an accent, `look.accent &&` skips `shade`, which can't split undefined, and `lookTokens`
 * then drops the entry. With the accent '212 42 54', the shadow of the brand mark is '106 21 27',
 * halfway to black.
 */
const tokensOf = (look: Partial<Look>): TokenValues => ({
  '--vl-bg': look.bg,
  '--vl-status-bar': look.bg,
  '--vl-surface': look.surface,
  '--vl-panel': look.panel,
  '--vl-raised': look.raised,
  '--vl-ink': look.ink,
  '--vl-muted': look.muted,
  '--vl-faint': look.faint,
  '--vl-placeholder': look.faint,
  '--vl-line': look.line,
  '--vl-line-strong': look.lineStrong,

  '--vl-accent': look.accent,
  '--vl-accent-dark': look.accentDark,
  '--vl-accent-hover': look.accentHover,
  '--vl-accent-soft': look.accentSoft,
  '--vl-accent-foreground': look.onAccent,
  '--vl-accent-contrast': look.onAccent,
  '--vl-focus': look.accentDark,

  '--vl-warn': look.warn,
  '--vl-danger': look.danger,
  '--vl-danger-fill': look.dangerFill,
  '--vl-success': look.success,
  '--vl-blue': look.blue,
  '--vl-wx': look.success,
  '--vl-plum': look.plum,
  '--vl-pink': look.pink,

  '--vl-kg-canvas': look.bg,
  '--vl-kg-person': look.blue,
  '--vl-kg-topic': look.accentDark,
  '--vl-kg-issue': look.danger,
  '--vl-kg-artifact': look.plum,
  '--vl-kg-decision': look.warn,
  '--vl-kg-edge': look.lineStrong,
  '--vl-kg-edge-label': look.faint,
  '--vl-kg-label': look.ink,
  '--vl-graph-fill': look.surface,
  '--vl-graph-text': look.ink,

  '--vl-brand-mark-accent': look.accent,
  '--vl-brand-mark-depth': look.accent && shade(look.accent, 0.16),
  '--vl-brand-mark-void': look.accent && shade(look.accent, -0.16),
  '--vl-brand-mark-shadow': look.accent && shade(look.accent, 0.5),
  '--vl-poster-shade': look.accent && shade(look.accent, 0.74),
  '--vl-poster-accent': look.accent && shade(look.accent, -0.45),
  '--vl-invite-art-bg': look.accentSoft,
  '--vl-chat-user-bg': look.accentSoft,
  '--vl-chat-user-ink': look.ink,
  '--vl-shadow-warm': look.shadow,
  '--vl-shadow-deep': look.shadow,
});

/** Returns the design tokens that can be derived from the given colours. */
export const lookTokens = (look: Partial<Look>): TokenValues =>
  Object.fromEntries(Object.entries(tokensOf(look)).filter(([, value]) => value));
