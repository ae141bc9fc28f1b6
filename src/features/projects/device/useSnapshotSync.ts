import { useEffect, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { snapshotApi } from '../api.ts';
import { useDesktopProjectStore } from './desktopProjectStore.ts';
import { SnapshotSyncError } from './listSnapshot.ts';
import { getProjectsBridge } from './projectsBridge.ts';
import {
  type SnapshotSyncProgress,
  type SnapshotSyncSummary,
  syncProjectSnapshot,
} from './snapshotSync.ts';
