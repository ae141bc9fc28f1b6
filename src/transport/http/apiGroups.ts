import { group } from './apiGroup.ts';

/**
 * Every group of API calls: its address and the names of its methods, for example
 *
 *     growth: group(async () => (await import('#growth/growthApi.ts')).growthApi, ['checkIn', 'getGrowthHome']),
 */
export const apiGroups = {
  core: group(
    async () => (await import('#transport/api/coreApi.ts')).coreApi,
    ['reportClientError'],
  ),
};
