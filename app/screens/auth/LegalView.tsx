/*
 * Shows two rows, each opening the address that `LEGAL_PAGES` holds for its document. The screen
 * keeps no state and takes no parameters. `LegalButton` leads here from the login headers and
 * renders nothing on another server, as both documents speak for the operator alone.
 */
import { openLink } from '@/navigation/openLink';
import { LEGAL_PAGES } from '@/platform/buildSettings';
import * as List from '@/ui/List';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/** Leads to the operator's two legal documents. */
export function LegalView() {
  return (
    <ThemedSafeAreaView testID="legal-view">
      <ThemedStatusBar />
      <List.Container>
        <List.Section>
          <List.Separator />
          <List.Item
            title="Terms_of_Service"
            showActionIndicator
            onPress={() => openLink(LEGAL_PAGES.agreement)}
            testID="legal-terms-button"
          />
          <List.Separator />
          <List.Item
            title="Privacy_Policy"
            showActionIndicator
            onPress={() => openLink(LEGAL_PAGES.privacy)}
            testID="legal-privacy-button"
          />
          <List.Separator />
        </List.Section>
      </List.Container>
    </ThemedSafeAreaView>
  );
}
