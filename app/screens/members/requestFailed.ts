/** How the member screens tell that the operator's server could not be reached. */
export const REQUEST_FAILED = { title: '错误提示', message: '网络请求失败' };
