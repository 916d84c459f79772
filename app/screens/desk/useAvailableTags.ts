import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';

const MANAGERS = ['admin', 'livechat-manager'];

/** The tags that the user may give to conversations: those of the own departments, and those of all. */
export function useAvailableTags(): string[] {
  const { id = '', roles = [] } = useAppSelector(getUserSelector);
  const { answer: tags } = useAnswer(id, async ({ client }) => {
    const [{ departments }, all] = await Promise.all([client.getAgentDepartments(id), client.getTagsList()]);
    const own = departments.map(({ departmentId }) => departmentId);
    const isManager = roles.some((role) => MANAGERS.includes(role));
    return all
      .filter(
        ({ departments }) =>
          isManager || !departments?.length || departments.some((each) => own.includes(each)),
      )
      .map(({ name }) => name);
  });
  return tags ?? [];
}
