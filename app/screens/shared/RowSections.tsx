import { Fragment } from 'react';

import * as List from '@/ui/List';

export type Row = List.ListItemProps & { testID: string };

/** Groups of rows, each row with a line above and below. */
export function RowSections({ sections }: { sections: Row[][] }) {
  return sections
    .filter((rows) => rows.length > 0)
    .map((rows) => (
      <List.Section key={rows[0]!.testID}>
        <List.Separator />
        {rows.map((row) => (
          <Fragment key={row.testID}>
            <List.Item {...row} />
            <List.Separator />
          </Fragment>
        ))}
      </List.Section>
    ));
}
