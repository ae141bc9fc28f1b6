import type { IconComponent } from '#ui/icons/icons.ts';

/** A way to get the application. If it isn't available yet, the entry has no link, and `cta` says so. */
export interface DownloadEntry {
  key: string;
  icon: IconComponent;
  name: string;
  /** Version number. Shown instead of the hint. */
  meta?: string;
  hint?: string;
  /** Label of the button. */
  cta: string;
  /** URL of a file or an app store. */
  url?: string;
  /** Whether `url` opens in a new tab. */
  external?: boolean;
  /** Path of a page in this application. */
  to?: string;
  /** Text that the button copies. */
  copy?: string;
  /** Whether the entry is for the visitor's own system. */
  current?: boolean;
}
