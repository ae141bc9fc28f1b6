import type { IconComponent } from '#ui/icons/icons.ts';

/** One way to get the application. Where there is none yet, it has no action but a word that says so. */
export interface DownloadEntry {
  key: string;
  icon: IconComponent;
  name: string;
  /** The version; shown in place of the hint. */
  meta?: string;
  hint?: string;
  /** What the button says. */
  cta: string;
  /** A file or a store. */
  url?: string;
  /** Another site, which opens in a window of its own. */
  external?: boolean;
  /** A page of this application. */
  to?: string;
  /** What the button copies. */
  copy?: string;
  /** For the system that the visitor uses. */
  current?: boolean;
}
