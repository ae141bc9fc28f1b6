import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  ListBusinessAccountClosuresResponseSchema,
  ListBusinessReferralRegistrationsResponseSchema,
} from '#schema/vorlane/operations/v1/business_account_pb.ts';
import { GetBusinessMetricsDashboardResponseSchema } from '#schema/vorlane/operations/v1/business_dashboard_pb.ts';
import {
  GetBusinessMetricsOverviewResponseSchema,
  GetBusinessMetricsRetentionResponseSchema,
  ListBusinessMetricsTimeSeriesResponseSchema,
} from '#schema/vorlane/operations/v1/business_metrics_pb.ts';
import type { Route } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { dayMs } from '../core/days.ts';
import { reply } from '../core/messages.ts';
import { accountsOf } from '../signin/accounts.ts';
import { Administrators } from './administrators.ts';

/** Handles requests for usage statistics. Lists of statistics that the service doesn't collect are empty. */
export const adminMetrics: Controller = ({ state, collections }) => {
  const administrators = new Administrators(state);

  function overview() {
    const since = (days: number) => Date.now() - days * dayMs;
    const accounts = accountsOf(state).all();
    const registeredSince = (time: number) =>
      BigInt(accounts.filter(({ createdAt }) => Date.parse(createdAt) > time).length);
    const activeSince = (time: number) => {
      const until = Date.now() + dayMs;
      const recent = accounts.filter(
        ({ id }) => collections.moments.latest(id, 'moment.createdAt', time, until).length > 0,
      );
      return BigInt(recent.length);
    };
    return reply(GetBusinessMetricsOverviewResponseSchema, {
      overview: {
        registeredUsers: BigInt(accounts.length),
        newUsersToday: registeredSince(since(1)),
        newUsersLast7Days: registeredSince(since(7)),
        activeUsersToday: activeSince(since(1)),
        activeUsersLast30Days: activeSince(since(30)),
        generatedAt: timestampNow(),
      },
    });
  }

  const emptyLists = {
    daily: ListBusinessMetricsTimeSeriesResponseSchema,
    retention: GetBusinessMetricsRetentionResponseSchema,
    dashboard: GetBusinessMetricsDashboardResponseSchema,
    'account-closures': ListBusinessAccountClosuresResponseSchema,
    referrals: ListBusinessReferralRegistrationsResponseSchema,
  };

  const calls: Route[] = [
    ['GET', '/admin/metrics/overview', 'user', overview],
    ...Object.entries(emptyLists).map(([name, type]): Route => [
      'GET',
      `/admin/metrics/${name}`,
      'user',
      () => reply(type),
    ]),
    [
      'POST',
      '/admin/metrics/store-downloads:import',
      'user',
      ({ body }) => ({ body: { imported: (body.items as unknown[] | undefined)?.length ?? 0 } }),
    ],
  ];
  return { calls: calls.map((call) => administrators.guard(call, 'metrics.read')) };
};
