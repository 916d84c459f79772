/*
 * Lists the titles of the pages a visitor went to, loaded page by page as `usePages` asks `load`
 * for the next offset. Each visit is reduced to an id, a title and an address before it reaches a
 * row. A row can be pressed only if its address starts with http or https.
 */
import { useCallback, useState } from 'react';

import i18n from '@/i18n';
import { text as readText } from '@/lib/shapes';
import { openLink } from '@/navigation/openLink';
import type { ScreenProps } from '@/navigation/types';
import { PagedRows } from '@/screens/shared/PagedRows';
import { usePages } from '@/screens/shared/usePages';
import { getContext } from '@/sync/context';
import { useTheme } from '@/theme';
import * as List from '@/ui/List';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * Goes to `usePages` only; the request itself carries just the offset.
 */
const PAGE = 50;

/** The address comes from the visitor, who could make it say anything. */
const isWebPage = (address: string | undefined): address is string => /^https?:\/\//i.test(address ?? '');

/** The web pages that a visitor has been to. */
export function VisitorNavigationView({ route }: ScreenProps<'VisitorNavigationView'>) {
  const { rid } = route.params;
  const { theme } = useTheme();
  // Read once, at the first render, so that `load` keeps its identity and later pages come through
  // the same context as the first.
  const [context] = useState(getContext);
  const load = useCallback(
    async (offset: number) => {
      // The `!` holds because `load` is handed to `usePages` only when there is a context.
      const { pages, total } = await context!.client.getPagesLivechat(rid, offset);
      // Visits may lack parts, hence the optional chaining. One without an id is named by its
      // place in the whole list: index 3 at offset 50 becomes "53", which can't clash with index 3
      // of the first page.
      const items = pages.map((visit, index) => ({
        _id: visit?._id ?? String(offset + index),
        title: readText(visit?.navigation?.page?.title),
        address: readText(visit?.navigation?.page?.location?.href),
      }));
      return { items, total };
    },
    [context, rid],
  );
  const pages = usePages(context && load, { size: PAGE });

  return (
    <ThemedSafeAreaView testID="visitor-navigation-view">
      <ThemedStatusBar />
      <PagedRows
        pages={pages}
        renderItem={({ title, address }) => (
          <>
            <List.Item
              title={title || i18n.t('Empty_title')}
              translateTitle={false}
              onPress={isWebPage(address) ? () => void openLink(address, theme) : undefined}
            />
            <List.Separator />
          </>
        )}
        empty={<Notice icon="history" title={i18n.t('No_results_found')} />}
      />
    </ThemedSafeAreaView>
  );
}
