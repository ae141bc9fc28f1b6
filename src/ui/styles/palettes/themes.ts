import type { Palette } from './defaultSkin.ts';

export interface Theme extends Palette {
  /** The colour that stands for the theme where one is chosen. */
  swatch: string;
}

const green: Theme = {
  swatch: '8 122 85',
  light: {
    '--vl-accent': '8 122 85',
    '--vl-accent-dark': '6 106 74',
    '--vl-accent-hover': '6 106 74',
    '--vl-accent-soft': '229 244 237',
    '--vl-focus': '8 122 85',
    '--vl-brand-mark-accent': '8 122 85',
    '--vl-brand-mark-depth': '5 92 64',
    '--vl-invite-art-bg': '229 244 237',
    '--vl-chat-user-bg': '232 244 238',
  },
  dark: {
    '--vl-accent': '100 209 157',
    '--vl-accent-dark': '148 226 189',
    '--vl-accent-hover': '126 219 175',
    '--vl-accent-soft': '38 62 51',
    '--vl-accent-foreground': '8 36 25',
    '--vl-accent-contrast': '8 36 25',
    '--vl-focus': '100 209 157',
    '--vl-brand-mark-accent': '100 209 157',
    '--vl-brand-mark-depth': '44 142 101',
    '--vl-invite-art-bg': '38 62 51',
    '--vl-chat-user-bg': '41 61 52',
  },
};

/** The themes of the second-generation interface by the id that the root element carries. */
export const themes: Record<string, Theme> = { green };
