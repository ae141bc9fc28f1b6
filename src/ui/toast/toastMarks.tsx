/*
 * Maps each toast kind to its icon. The `Record` type makes the compiler reject a kind that has
 * none.
 */
import type { ReactNode } from 'react';
import {
  CheckIcon,
  InfoIcon,
  LoaderCircleIcon,
  TriangleAlertIcon,
  XIcon,
} from '#ui/icons/icons.ts';
import type { ToastKind } from './useToast.ts';

export const toastMarks: Record<ToastKind, ReactNode> = {
  success: <CheckIcon size={16} />,
  error: <XIcon size={16} />,
  info: <InfoIcon size={16} />,
  warning: <TriangleAlertIcon size={16} />,
  loading: <LoaderCircleIcon size={16} className="animate-spin" />,
};
